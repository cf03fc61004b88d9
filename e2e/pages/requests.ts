import { create, toBinary } from "@bufbuild/protobuf";
import { connectHost, methodChannel } from "../../app/platform/channels/channels";
import { send } from "../../app/requests/send";
import { createHost } from "../../host/createHost";
import { MeetingService } from "../../protocol/catalogue";

const called = MeetingService.vmtgMtgmgrGetPresetDoc;
const { server, name, request } = called;
const headers = { appType: "3", appid: "1234567890", lcid: "en_US", MeetingId: "0", UidAreaCode: "0", ComId: "0" };
const hdr = { appType: 2, appid: "1234567890", lcid: "en_US", appVer: "1.0.0" };

/** One request to the service as the app sends it, and the channel call that results from it. */
const requests = {
  send: () => send(called, {}),
  call: () =>
    methodChannel("portix_service").invoke("sendRequestWithParameters", {
      mBusinessContext: "",
      mServerName: server,
      mFunctionName: name,
      mProtoType: "protobuf",
      mRequestData: bytes,
      mRouteArgs: {},
      mClientHeaders: headers,
      accountId: "",
    }),
};
const bytes = toBinary(request, create(request, { hdr, uid: "0" }));

declare global {
  interface Window {
    requests: typeof requests;
  }
}

connectHost(createHost());
window.requests = requests;
