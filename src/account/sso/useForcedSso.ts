import { useEffect, useState } from "react";
import { getManagedAppConfig, isManagedConfigTrue } from "./managedAppConfig";

/** Whether this device allows single sign-on only; undefined until that has been read. */
export function useForcedSso(): boolean | undefined {
  const [isForced, setIsForced] = useState<boolean>();
  useEffect(() => {
    let isHere = true;
    void getManagedAppConfig().then(({ forceSSO }) => {
      if (isHere) setIsForced(isManagedConfigTrue(forceSSO));
    });
    return () => {
      isHere = false;
    };
  }, []);
  return isForced;
}
