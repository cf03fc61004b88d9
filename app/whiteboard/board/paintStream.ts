import { create, fromBinary, type MessageShape, toBinary } from "@bufbuild/protobuf";
import {
  WhiteboardDrawingRemoveSchema,
  WhiteboardDrawingSvgSchema,
  WhiteboardDrawingTextSchema,
} from "../../../protocol/generated/broadcast_pb";
import { type Content, isRemoval, isWriting } from "./Paint";

/** The format in which paints are sent and stored: the name of the message type, a zero byte, then the record. */
export function writePaintStream(content: Content): Uint8Array<ArrayBuffer> {
  if (isRemoval(content)) {
    const { uid, pageId, paintId, timeStamp } = content.removes;
    const numbers = { pageId: BigInt(pageId), paintId: BigInt(paintId), timestamp: BigInt(timeStamp) };
    const schema = WhiteboardDrawingRemoveSchema;
    return joined(schema.typeName, toBinary(schema, create(schema, { uid, ...numbers })));
  }
  const transform = { matrix: [...content.matrix] };
  if (isWriting(content)) {
    const schema = WhiteboardDrawingTextSchema;
    return joined(schema.typeName, toBinary(schema, create(schema, { transform, text: content.text })));
  }
  const schema = WhiteboardDrawingSvgSchema;
  return joined(schema.typeName, toBinary(schema, create(schema, { transform, svg: content.svg })));
}

/** Returns undefined for an unknown kind of drawing. Throws if the record is broken. */
export function readPaintStream(stream: Uint8Array): Content | undefined {
  const end = stream.indexOf(0);
  if (end < 0) return undefined;
  const record = stream.subarray(end + 1);
  switch (new TextDecoder().decode(stream.subarray(0, end))) {
    case WhiteboardDrawingSvgSchema.typeName: {
      const { svg, transform } = fromBinary(WhiteboardDrawingSvgSchema, record);
      return { svg, matrix: transform?.matrix ?? [] };
    }
    case WhiteboardDrawingTextSchema.typeName: {
      const { text, transform } = fromBinary(WhiteboardDrawingTextSchema, record);
      return { text, matrix: transform?.matrix ?? [] };
    }
    case WhiteboardDrawingRemoveSchema.typeName:
      return { removes: removed(fromBinary(WhiteboardDrawingRemoveSchema, record)) };
  }
  return undefined;
}

function removed({ uid, pageId, paintId, timestamp }: MessageShape<typeof WhiteboardDrawingRemoveSchema>) {
  return { uid, pageId: Number(pageId), paintId: Number(paintId), timeStamp: Number(timestamp) };
}

function joined(typeName: string, record: Uint8Array): Uint8Array<ArrayBuffer> {
  const name = new TextEncoder().encode(typeName);
  const stream = new Uint8Array(name.length + 1 + record.length);
  stream.set(name);
  stream.set(record, name.length + 1);
  return stream;
}
