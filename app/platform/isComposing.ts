/** Whether an input method composes characters with this key. Safari marks the key that ends it only by its code. */
export const isComposing = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229;
