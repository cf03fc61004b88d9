import { createContext, useContext } from "react";
import type { RoomController } from "./RoomController";

/** Holds the controller of the room that a view stands in. */
export const RoomProvider = createContext<RoomController | undefined>(undefined);

/** For the views of the room and of every page on its stack. They hand it to whatever their taps start. */
export function useRoomController(): RoomController {
  const controller = useContext(RoomProvider);
  if (!controller) throw new Error("This view stands in no room");
  return controller;
}
