import type { Rolldown } from "vite";

const feature = /[\\/]app[\\/](room|whiteboard|meetings|addressbook|me|login|links)[\\/]/;
const large = /[\\/]node_modules[\\/](@bufbuild[\\/]protobuf|temporal-polyfill|fflate)[\\/]/;

/**
 * Joins the modules that several parts share into a few files: on a slow line, each file costs a round trip. Parts that
 * need no large package, such as the sign-in, do not wait for one.
 */
export function groupModules(): Rolldown.CodeSplittingOptions {
  const isLight = new Map<string, boolean>();
  const checkLight = (id: string, build: Pick<Rolldown.PluginContext, "getModuleInfo">): boolean => {
    const light =
      isLight.get(id) ??
      (!large.test(id) && (build.getModuleInfo(id)?.importedIds ?? []).every((next) => checkLight(next, build)));
    isLight.set(id, light);
    return light;
  };
  const groups = [
    { name: "ahead", test: /[\\/]web[\\/]ahead\.ts$/ },
    // What else the first page needs stays in one file.
    { name: "first", tags: ["$initial" as const] },
    { name: (id, build) => (!feature.test(id) && checkLight(id, build) ? "kit" : null), minShareCount: 2 },
  ] satisfies Rolldown.CodeSplittingGroup[];
  return { groups: groups.map((group, index) => ({ ...group, priority: groups.length - index })) };
}
