import type { MouseEvent, ReactNode } from "react";
import type { TextKey } from "../../core/texts/KVLocaleEn";
import { openDocument } from "./openDocument";

interface DocumentLinkProps {
  /** A function, because the address contains the time of the tap. */
  address: () => string;
  /** Shown if there is no network. */
  offline: TextKey;
  children: ReactNode;
}

/** Leads to one of the product's documents. */
export function DocumentLink({ address, offline, children }: DocumentLinkProps) {
  const open = (event: MouseEvent) => {
    event.preventDefault();
    void openDocument(address(), offline);
  };
  return (
    <a href={address()} onClick={open}>
      {children}
    </a>
  );
}
