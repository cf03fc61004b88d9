import type { MessageInitShape } from "@bufbuild/protobuf";
import { UserGroup } from "../../protocol/catalogue";
import type { BaseUserInfoSchema } from "../../protocol/generated/global_pb";
import { isNickname } from "../../protocol/isNickname";
import { type Answered, checkLength, forAccounts, forAnyone, forSignedIn } from "../calls/define";
import type { Service } from "../calls/Service";
import { Refusal } from "../ground/results";
import { changeAccount, findAccount, isOwnPicture } from "../store/accounts";
import { changePicture, companySize, findCompany, personalName } from "../store/companies";

/** The app replaces all its facts about the user with these, so every field is set, also for guests. */
function userInfo({ store }: Service, uid: string): MessageInitShape<typeof BaseUserInfoSchema> {
  const account = findAccount(store, uid);
  const { nick = "", images = "", mobile = "", email = "", uac = 0, comId = "0", permissionFlag = 0 } = account ?? {};
  return {
    uid,
    surname: "",
    name: personalName(store, comId, uid),
    mobile,
    email,
    company: findCompany(store, comId)?.name ?? "",
    companySize: companySize(store, comId),
    address: "",
    city: "",
    postalCode: "",
    nick,
    images,
    industry: "",
    permissionFlag,
    uac,
    comId,
  };
}

const profile = forSignedIn(UserGroup.vmtgGrpmgrGetUserinfo, (_, { service, uid }) => ({
  uinfo: userInfo(service, uid),
}));

const rename = forAccounts(UserGroup.vmtgGrpmgrSetNick, ({ nick, images }, { service, uid }) => {
  const { store, settings } = service;
  const known = findAccount(store, uid);
  const hasNewName = nick !== known?.nick;
  if (hasNewName && (!isNickname(nick, known?.nick) || service.isForbidden(nick))) throw new Refusal(3640010);
  // An open page may still have a picture that the last start has removed. It must not block a new name.
  const isOwn = isOwnPicture(settings, images);
  if (!isOwn && !hasNewName) throw new Refusal(3600001);
  store.together(() => {
    if (isOwn && images !== known?.images) changePicture(store, uid, images);
    changeAccount(store, uid, { nick, isNew: 0, ...(isOwn && { images }) });
  });
  return { uinfo: userInfo(service, uid) };
});

const checkWord = forAnyone(UserGroup.vmtgGrpmgrCheckSensitiveWord, ({ word }, { service }) => {
  const text = word.trim();
  // Each forbidden word is searched for in the whole text: with many of them, one long text would halt the service.
  checkLength(text);
  if (service.isForbidden(text)) throw new Refusal(3640011);
  return {};
});

export const profiles: Answered[] = [profile, rename, checkWord];
