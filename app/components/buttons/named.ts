/** Names a button that shows no text, for screen readers and, as a tooltip, for those who point with a mouse. */
export const named = (name: string | undefined) => ({ "aria-label": name, title: name });
