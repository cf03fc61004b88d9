/**
 * What the app's first page uses of the kit: its look, toasts, alerts, buttons, pictures and the choice of language.
 */
export { KVBackgroundButton } from "../../app/components/buttons/KVBackgroundButton";
export { MainButton } from "../../app/components/buttons/MainButton";
export { KVLoading } from "../../app/components/dialogs/KVLoading";
export { drawPages } from "../../app/components/look/drawPages";
export { Picture } from "../../app/components/pictures/Picture";
export { KVChangeLanguageDialog } from "../../app/components/readyDialogs/KVChangeLanguageDialog";
