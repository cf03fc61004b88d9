/** A picture made of an icon of @tabler/icons. Colours are names of the sheet in `look/`, or written out. */
export interface IconPicture {
  icon: string;
  /** Width and height at which the app shows it, in pixels. */
  size: number | readonly [width: number, height: number];
  colour: string;
  /** How much of the picture the icon fills, 1 when not given. */
  fill?: number;
  /** Width of its lines in pixels. When not given, it follows the size. */
  line?: number;
  /** The part of the icon's 24 x 24 field that is shown: x, y, width and height. */
  cut?: readonly [number, number, number, number];
  /** A disc, or with a corner a box, behind the icon. */
  on?: { colour: string; corner?: number };
  /** A small sign at the lower right. */
  sign?: { icon: string; colour: string };
  /** How far a microphone is filled with sound, 0 to 1. */
  level?: number;
}

const icon = (
  icon: string,
  size: IconPicture["size"],
  colour: string,
  more: Partial<IconPicture> = {},
): IconPicture => ({
  icon,
  size,
  colour,
  ...more,
});

const onDisc = (name: string, size: number, disc: string, colour = "#fff", fill = 0.56) =>
  icon(name, size, colour, { fill, on: { colour: disc } });

/** An item of the sheets for a member: it stands on a light tile on pages and on a dark one in the room. */
const tileIcon = (name: string, colour = "kvBlue") => icon(name, 50, colour, { fill: 0.48 });

const tool = (name: string, colour: string) => icon(name, 32, colour, { fill: 0.75 });
const homeTile = (name: string) =>
  icon(name, 40, "maintButtonColor", { fill: 0.6, on: { colour: "#fff", corner: 10 } });
const sound = (eighths: number) => icon("microphone", 30, "#a9b1bf", { level: eighths / 8 });

const arrow = { cut: [4, 4, 16, 16] } as const;
const tick = { cut: [3, 3, 19, 19] } as const;
const chosen = { line: 2.4 };
const small = { cut: [4, 7, 16, 9.2] } as const;
const pending = { sign: { icon: "filled/clock-hour-4", colour: "kvBlue" } };
const wechat = "#07c160";
const qq = "#1296db";
const dingtalk = "#3296fa";

/**
 * The app's pictures. The build draws each one from its line here, or takes the file of that name from `drawn/`,
 * which may name colours of the sheet with `var(…)`.
 */
export const pictures = {
  "base/arrow_down": icon("chevron-down", 12, "maintextLowColor", arrow),
  "base/icon_address_book_bg": "company.svg",
  "base/icon_app": "app_icon.svg",
  "base/icon_avatar": "person.svg",
  "base/icon_back": icon("chevron-left", 40, "mainTitleColor", { fill: 0.6 }),
  "base/icon_check_select": icon("filled/circle-check", 14, "kvBlue", { cut: [2, 2, 20, 20] }),
  "base/icon_close": icon("x", 25, "maintextLowColor"),
  "base/icon_default_avatar": "person.svg",
  "base/icon_failed": icon("alert-circle", 18, "mainRedColor"),
  "base/icon_right_arrow": icon("chevron-right", 12, "unavailableNewTextColor", arrow),
  "base/icon_select": icon("check", 24, "kvBlue"),
  "base/kestova_base_check_18_icon": icon("check", [10, 8], "mainTitleColor", { cut: [3, 5, 19, 15.2] }),
  "base/kestova_base_check_icon": icon("check", 7, "mainTitleColor", tick),
  "base/loading": icon("loader-2", 20, "#fff"),
  "base/login_setting": icon("settings", 44, "mainTitleColor", { fill: 0.55 }),
  "base/meeting_tabbar_blur": "fade_up.svg",
  "base/tab_contact_sel": icon("address-book", 26, "maintButtonColor", chosen),
  "base/tab_contact_unsel": icon("address-book", 26, "#b3b8c3"),
  "base/tab_me_sel": icon("user", 26, "maintButtonColor", chosen),
  "base/tab_me_unsel": icon("user", 26, "#b3b8c3"),
  "base/tab_meeting_sel": icon("video", 26, "maintButtonColor", chosen),
  "base/tab_meeting_unsel": icon("video", 26, "#b3b8c3"),
  "base/tab_schedule_sel": icon("calendar-event", 26, "maintButtonColor", chosen),
  "base/tab_schedule_unsel": icon("calendar-event", 26, "#b3b8c3"),
  "base/textfield_clear": icon("filled/circle-x", 20, "unavailableNewColor"),

  "addressBook/icon_address_book_point": icon("filled/circle", 6, "kvBlue", { cut: [2, 2, 20, 20] }),
  "addressBook/icon_address_book_right_arrow": icon("chevron-right", 8, "kvBlue", arrow),
  "addressBook/icon_address_member_bg": "member.svg",
  "addressBook/icon_invite_delete": icon("filled/circle-minus", 22, "mainRedColor"),
  "addressBook/icon_invited": icon("filled/circle-check", 22, "unavailableNewColor"),
  "addressBook/icon_organization_default": onDisc("building", 70, "mainBgLowColor", "maintButtonColor", 0.5),
  "addressBook/icon_selected": icon("filled/circle-check", 22, "kvBlue"),
  "addressBook/icon_unselected": icon("circle", 22, "unavailableNewTextColor"),

  "country/country_select": icon("check", 12, "kvBlue", tick),

  "livingRoom/actionButtons/action_ai_icon": icon("sparkles", 30, "#fff"),
  "livingRoom/actionButtons/action_all_screen_icon": tileIcon("arrows-maximize"),
  "livingRoom/actionButtons/action_camera_ban": tileIcon("video-off", "mainRedColor"),
  "livingRoom/actionButtons/action_camera_normal": tileIcon("video"),
  "livingRoom/actionButtons/action_camera_setting": icon("camera-cog", 30, "#fff"),
  "livingRoom/actionButtons/action_cancel_all_screen_icon": tileIcon("arrows-minimize"),
  "livingRoom/actionButtons/action_close_camera_icon": tileIcon("video-off", "mainRedColor"),
  "livingRoom/actionButtons/action_close_mirco_icon": tileIcon("microphone-off", "mainRedColor"),
  "livingRoom/actionButtons/action_mic_ban": tileIcon("microphone-off", "mainRedColor"),
  "livingRoom/actionButtons/action_mic_normal": tileIcon("microphone"),
  "livingRoom/actionButtons/action_open_camera_icon": tileIcon("video"),
  "livingRoom/actionButtons/action_open_micro_icon": tileIcon("microphone"),
  "livingRoom/actionButtons/action_share_disable": tileIcon("screen-share-off", "mainRedColor"),
  "livingRoom/actionButtons/bottom_share_icon": icon("screen-share", 30, "#fff"),
  "livingRoom/actionButtons/meeting_room_switch_camera": icon("camera-rotate", 24, "#fff"),
  "livingRoom/actionButtons/meeting_room_switch_camera_disable": icon("camera-rotate", 24, "white_50"),
  "livingRoom/actionButtons/more_chat_icon": icon("message-circle", 30, "#fff"),
  "livingRoom/actionButtons/more_invite_icon": icon("user-plus", 30, "#fff"),
  "livingRoom/agree_camera": onDisc("video", 30, "kvBlue"),
  "livingRoom/agree_camera_disable": onDisc("video", 30, "unavailableNewColor"),
  "livingRoom/agree_camera_press": onDisc("video", 30, "maintButtonColor"),
  "livingRoom/agree_mic": onDisc("microphone", 30, "kvBlue"),
  "livingRoom/agree_mic_disable": onDisc("microphone", 30, "unavailableNewColor"),
  "livingRoom/agree_mic_press": onDisc("microphone", 30, "maintButtonColor"),
  "livingRoom/arrow_drop_down": icon("filled/caret-down", 20, "maintextLowColor"),
  "livingRoom/arrow_drop_up": icon("filled/caret-up", 20, "maintextLowColor"),
  "livingRoom/authButtons/auth_icon_chat": tileIcon("message-circle"),
  "livingRoom/authButtons/auth_icon_share": tileIcon("screen-share"),
  "livingRoom/bottomBarButtons/bottombar_member": icon("users", 30, "#fff"),
  "livingRoom/camera_off": icon("video-off", 30, "mainRedColor", { fill: 0.74 }),
  "livingRoom/close": icon("x", 24, "#fff"),
  "livingRoom/ic_audio_off": icon("microphone-off", 20, "mainRedColor"),
  "livingRoom/ic_more": icon("dots", 20, "#fff"),
  "livingRoom/ic_network_no": icon("wifi-off", 20, "mainRedColor"),
  "livingRoom/ic_search": icon("search", [30, 27], "unavailableNewTextColor", { fill: 0.7 }),
  "livingRoom/ic_voice_close": icon("volume-off", 20, "white_80"),
  "livingRoom/ic_whiteboard_mode": icon("chalkboard", 30, "#fff"),
  "livingRoom/iOS_ShareScreen_guide_potrait_en_01": "share_guide_1.svg",
  "livingRoom/iOS_ShareScreen_guide_potrait_en_02": "share_guide_2.svg",
  "livingRoom/iOS_ShareScreen_guide_potrait_zh_01": "share_guide_1.svg",
  "livingRoom/iOS_ShareScreen_guide_potrait_zh_02": "share_guide_2.svg",
  "livingRoom/icon_livingroom_chat": icon("message-circle", 24, "#fff"),
  "livingRoom/icon_livingroom_more": icon("dots", 30, "#fff"),
  "livingRoom/icon_livingroom_red_point": icon("filled/circle", 10, "mainRedColor", { cut: [2, 2, 20, 20] }),
  "livingRoom/icon_meeting_camera_apply": icon("video", 30, "maintextLowColor", { fill: 0.74, ...pending }),
  "livingRoom/icon_meeting_invite": icon("user-plus", 30, "#fff"),
  "livingRoom/icon_meeting_microphone_apply": icon("microphone", 30, "maintextLowColor", { fill: 0.74, ...pending }),
  "livingRoom/list_mic_close": icon("microphone-off", 30, "mainRedColor", { fill: 0.74 }),
  "livingRoom/lockMeeting": icon("filled/lock", 24, "#fff", { fill: 0.85 }),
  "livingRoom/member": icon("users", 24, "#fff"),
  "livingRoom/micVolumn/mic-00": icon("microphone", 30, "#fff"),
  "livingRoom/micVolumn/mic-00-forWhiteBg": icon("microphone", 30, "maintextLowColor"),
  "livingRoom/micVolumn/mic-01": sound(1),
  "livingRoom/micVolumn/mic-02": sound(2),
  "livingRoom/micVolumn/mic-03": sound(3),
  "livingRoom/micVolumn/mic-04": sound(4),
  "livingRoom/micVolumn/mic-05": sound(5),
  "livingRoom/micVolumn/mic-06": sound(6),
  "livingRoom/micVolumn/mic-07": sound(7),
  "livingRoom/micVolumn/mic-08": sound(8),
  "livingRoom/navbar_close": onDisc("x", 30, "black_50", "#fff", 0.66),
  "livingRoom/share_copy_icon": icon("copy", 24, "#fff"),
  "livingRoom/share_dingding_icon": icon("brand-dingtalk", 24, dingtalk),
  "livingRoom/share_icon_contact": icon("address-book", 24, "#fff"),
  "livingRoom/share_ios_guide_1": "share_guide_1.svg",
  "livingRoom/share_ios_guide_1_en": "share_guide_1.svg",
  "livingRoom/share_ios_guide_2": "share_guide_2.svg",
  "livingRoom/share_ios_guide_2_en": "share_guide_2.svg",
  "livingRoom/share_ios_guide_next": onDisc("chevron-right", 40, "white_80", "mainTitleColor", 0.6),
  "livingRoom/share_ios_guide_pre": onDisc("chevron-left", 40, "white_80", "mainTitleColor", 0.6),
  "livingRoom/share_pan_guide": "slide_down.svg",
  "livingRoom/share_qq_icon": icon("brand-qq", 24, qq),
  "livingRoom/share_wx_icon": icon("brand-wechat", 24, wechat),
  "livingRoom/tabbar_camera_apply": icon("video", 30, "#fff", pending),
  "livingRoom/tabbar_item_camera_close": icon("video-off", 30, "mainRedColor"),
  "livingRoom/tabbar_item_camera_open": icon("video", 30, "#fff"),
  "livingRoom/tabbar_item_lock_off": icon("lock-open", 30, "#fff"),
  "livingRoom/tabbar_item_lock_on": icon("lock", 30, "kvBlue"),
  "livingRoom/tabbar_item_microphone_off": icon("microphone-off", 30, "mainRedColor"),
  "livingRoom/tabbar_item_microphone_on": icon("microphone", 30, "#fff"),
  "livingRoom/tabbar_microphone_apply": icon("microphone", 30, "#fff", pending),
  "livingRoom/topBarButtons/meeting_topbar_horizontal": icon("device-mobile", 24, "#fff"),
  "livingRoom/topBarButtons/meeting_topbar_vertical": icon("device-mobile-rotated", 24, "#fff"),

  "login/login_apple": onDisc("filled/brand-apple", 57, "mainBlackColor", "#fff", 0.5),
  "login/login_right_top_bg": "login_corner.svg",
  "login/login_wechat": onDisc("brand-wechat", 57, wechat, "#fff", 0.56),

  "meetting/detail_edit_arrow": icon("chevron-right", [6, 10], "maintextLowColor", { cut: [7, 4, 9.6, 16] }),
  "meetting/detail_icon_copy": onDisc("copy", 45, "maintButtonColor", "#fff", 0.5),
  "meetting/detail_icon_dingding": onDisc("brand-dingtalk", 45, dingtalk),
  "meetting/detail_icon_qq": onDisc("brand-qq", 45, qq),
  "meetting/detail_icon_wechat": onDisc("brand-wechat", 45, wechat),
  "meetting/home_create_meeting": homeTile("calendar-plus"),
  "meetting/home_fast_join": homeTile("bolt"),
  "meetting/home_join_meeting": homeTile("login-2"),
  "meetting/kv_share_bg_blur": "poster_fade.svg",
  "meetting/kv_share_bg_bottom_cn": "poster_cn.svg",
  "meetting/kv_share_bg_bottom_en": "poster_en.svg",
  "meetting/kv_share_bg_top": "poster_top.svg",
  "meetting/kv_share_dingding": onDisc("brand-dingtalk", 60, dingtalk),
  "meetting/kv_share_logo": "logo.svg",
  "meetting/kv_share_QQ": onDisc("brand-qq", 60, qq),
  "meetting/kv_share_wechat": onDisc("brand-wechat", 60, wechat),
  "meetting/meeting_latest_down": icon("chevron-down", [7, 4], "mainTitleColor", small),
  "meetting/meeting_latest_up": icon("chevron-up", [7, 4], "mainTitleColor", small),
  "meetting/meeting_nodata_bg": "nothing.svg",
  "meetting/meeting_remove_user_icon": tileIcon("user-minus", "mainRedColor"),
  "meetting/meeting_set_host_icon": tileIcon("crown"),
  "meetting/meeting_switch_checkbox": icon("check", [10, 7], "maintButtonColor", { cut: [3, 5, 19, 13.3] }),
  "meetting/meeting_weekend_clock": icon("clock", 17, "maintextLowColor"),
  "meetting/stable_create": icon("calendar-plus", 24, "maintButtonColor"),
  "meetting/stable_join": icon("login-2", 24, "maintButtonColor"),
  "meetting/stable_quick": icon("bolt", 24, "maintButtonColor"),

  "personal/me_ai_noise_setting": icon("sparkles", 24, "maintButtonColor"),
  "personal/me_contact_us": icon("headset", 24, "maintButtonColor"),
  "personal/me_feedback": icon("message-report", 24, "maintButtonColor"),
  "personal/me_invite": icon("user-plus", 24, "maintButtonColor"),
  "personal/me_my_meeting": icon("door", 24, "maintButtonColor"),
  "personal/me_right_arrow": icon("chevron-right", 12, "unavailableNewTextColor", arrow),
  "personal/me_system_setting": icon("settings", 24, "maintButtonColor"),
  "personal/personal_photo_back": icon("chevron-left", 40, "#fff", { fill: 0.6 }),

  "whiteBoard/wb-switch-left": icon("chevron-left", 24, "#fff"),
  "whiteBoard/wb-switch-right": icon("chevron-right", 24, "#fff"),
  "whiteBoard/Wb_success_to_save_picture": icon("circle-check", 50, "#fff"),
  "whiteBoard/wb_area_nor": tool("rectangle", "#fff"),
  "whiteBoard/wb_area_sel": tool("rectangle", "kvBlue"),
  "whiteBoard/wb_clean_nor": tool("eraser", "#fff"),
  "whiteBoard/wb_clean_sel": tool("eraser", "kvBlue"),
  "whiteBoard/wb_close_nor": tool("chevron-down", "#fff"),
  "whiteBoard/wb_download_nor": tool("download", "#fff"),
  "whiteBoard/wb_pencil_nor": tool("pencil", "#fff"),
  "whiteBoard/wb_pencil_sel": tool("pencil", "kvBlue"),
  "whiteBoard/wb_text_nor": tool("typography", "#fff"),
  "whiteBoard/wb_text_sel": tool("typography", "kvBlue"),
  "whiteBoard/wb_undo_disable": tool("arrow-back-up", "white_50"),
  "whiteBoard/wb_undo_nor": tool("arrow-back-up", "#fff"),
} satisfies Record<string, IconPicture | `${string}.svg`>;

export type PictureName = keyof typeof pictures;
