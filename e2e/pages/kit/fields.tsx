/*
 * Shows four text fields with different settings for counting, growing and sending. Each one is
 * controlled: its state goes in as `value` and comes back through `onChanged`. The message field
 * and the Send button share one function, which moves the text into a list that the output
 * displays.
 */
import { useState } from "react";
import { KVBackgroundButton } from "../../../app/components/buttons/KVBackgroundButton";
import { KVTextField } from "../../../app/components/fields/KVTextField";

/** Fields that count, grow and send. */
export function Fields() {
  const [name, setName] = useState("");
  const [line, setLine] = useState("");
  // The output prints these as JSON strings, so that blanks and line breaks can be told apart:
  // "a", a line break and "b" appear as "a\nb", and an empty text as "".
  const [lines, setLines] = useState<string[]>([]);
  const [note, setNote] = useState("");
  const [feedback, setFeedback] = useState("");
  const send = (text: string) => {
    setLines([...lines, text]);
    // The field displays whatever `line` holds, so without this the sent text would stay in it and
    // a second tap would send it again.
    setLine("");
  };
  return (
    <>
      <KVTextField
        value={name}
        onChanged={setName}
        label="Counted"
        hintText="Counted"
        textAlign="left"
        inputAction="done"
        maxLength={15}
        counter="below"
        needBottomLine
      />
      <div style={{ display: "flex", alignItems: "end", gap: 8 }}>
        <KVTextField
          className="message"
          value={line}
          onChanged={setLine}
          onFieldSubmitted={send}
          label="Message"
          textAlign="left"
          grows={{ from: 30, to: 80 }}
          showClearButton={false}
        />
        <KVBackgroundButton
          width={64}
          height={44}
          normalTitleColor="#fff"
          normalBgColor="var(--maintButtonColor)"
          leavesFocus
          onTap={() => send(line)}
        >
          Send
        </KVBackgroundButton>
      </div>
      <output aria-label="Sent">{lines.map((text) => JSON.stringify(text)).join(" ")}</output>
      <KVTextField
        className="message"
        value={note}
        onChanged={setNote}
        label="Note"
        hintText="Note"
        textAlign="left"
        grows={{ from: 44, to: 80 }}
        maxLength={40}
        counter="below"
        showClearButton={false}
      />
      <KVTextField
        className="feedback"
        value={feedback}
        onChanged={setFeedback}
        label="Feedback"
        hintText="Feedback"
        textAlign="left"
        maxLines={5}
        maxLength={200}
        counter="corner"
        showClearButton={false}
      />
      <style>{".message { flex: 1; background: #f2f5fa } .feedback { height: 160px; background: #f2f5fa }"}</style>
    </>
  );
}
