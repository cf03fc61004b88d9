import { createContext, useContext } from "react";
import type { RoomController } from "./RoomController";

/** The controller of the room that a view belongs to. */
export const RoomProvider = createContext<RoomController | undefined>(undefined);

/** For the views of the room and of all pages on its stack. They pass it on to the commands that a tap starts. */
export function useRoomController(): RoomController {
  const controller = useContext(RoomProvider);
  if (!controller) throw new Error("This view stands in no room");
  return controller;
}
