import { observer } from "mobx-react-lite";
import { useState } from "react";
import { KVPage } from "../../components/pages/KVPage";
import { ItemDetail } from "../../components/rows/ItemDetail";
import { unawaited } from "../../core/log/KVLogger";
import type { Page } from "../../core/navigation/PageStack";
import { getLocale } from "../../core/texts/KVLocale";
import { type LabPage, probes } from "./probes";

/** The developers' page, in builds with `isLabOpen` only. Its labels are not translated. */
export const openLab = (): Page => ({ draw: () => <KVLabIndex /> });

const KVLabIndex = observer(function KVLabIndex() {
  const [inputText, setInputText] = useState("input dialog");
  const [freeStorage, setFreeStorage] = useState<number | null>(null);
  const page: LabPage = { inputText, setInputText, freeStorage, setFreeStorage };
  return (
    <KVPage title={getLocale("Laboratory_lab")}>
      {probes.map((probe) => (
        <ItemDetail
          key={probes.indexOf(probe)}
          title={typeof probe.label === "string" ? probe.label : probe.label(page)}
          onTap={() => unawaited(Promise.resolve(probe.run(page)), "KVLabIndex")}
        />
      ))}
    </KVPage>
  );
});
