import { tryLater } from "../../protocol/tryLater";

/** The result codes that the service gives, with their English texts. */
const texts = {
  [tryLater]: "Too many tries",
  3600001: "Parameter error",
  3600099: "Please try again",
  3630002: "Permission denied",
  3630003: "Participant offline",
  3630004: "Failed to remove participant",
  3630005: "Meeting status mismatch",
  3630007: "Beyond duration",
  3630010: "Meeting ended or doesn't exist. Please check and try again",
  3630011: "Meeting not started yet",
  3630012: "Meeting ends",
  3630013: "Meeting locked",
  3630015: "Meeting is full. Please contact the host",
  3630017: "Participant cannot rejoin after being removed",
  3630019: "Meeting expired and cannot be editted",
  3640002: "User is not logged in",
  3640008: "Permission denied",
  3640010: "User's name is illegal, please edit again",
  3640011: "Contains sensitive words, please edit again",
  3640013: "The number of people on the video has reached the limit",
  3640014: "The number of speakers has reached the upper limit",
  3640018: "The address book is up to date",
  3660001: "Unable to use this function, please contact the host",
  3660010: "Whiteboard is on",
  3660011: "Whiteboard is over",
  3660022: "Can't add new whiteboard anymore",
  3660023: "Can't add new content to the whiteboard",
  3660030: "The whiteboard exists",
  3660031: "The whiteboard page does not exist",
  3660032: "Please try again",
} as const;

export type ResultCode = keyof typeof texts;

/** What a function throws to refuse. Its code and text become the answer, with the fields given. */
export class Refusal extends Error {
  constructor(
    readonly rescode: ResultCode,
    readonly fields?: object,
  ) {
    super(texts[rescode]);
  }
}
