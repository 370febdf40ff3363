import type { LinkingOptions } from "@react-navigation/native";
import { isWebBuild } from "#/platform/target";
import type { RouteParams } from "#/routes/params";
import { readAddress, writeAddress } from "./addresses";
import { webLinkingConfig } from "./webLinkingConfig";

/** Only the web build has addresses. */
export const linking: LinkingOptions<RouteParams> | undefined = isWebBuild
  ? {
      prefixes: [],
      config: webLinkingConfig as LinkingOptions<RouteParams>["config"],
      getStateFromPath: readAddress,
      getPathFromState: writeAddress,
    }
  : undefined;
