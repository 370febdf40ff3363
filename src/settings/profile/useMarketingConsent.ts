import { useState } from "react";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { sendMarketingConsent } from "#/account/setup/marketingConsent";
import { rememberUser } from "#/organization/rememberUser";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { fetchUserInfoRequested, selectUserInfo, setUserInfo } from "#/organization/accountSection";
import { showNotice } from "#/texts/eventTexts";

/** The switch for marketing e-mails. It shows the new value while that is being sent, and otherwise the backend's. */
export function useMarketingConsent() {
  const dispatch = useAppDispatch();
  const isConsenting = useAppSelector(selectUserInfo)?.isConsentingToEmailMarketing === true;
  const { run, busy } = useOneAtATime();
  const [wanted, setWanted] = useState(isConsenting);

  const handleMarketingConsentToggle = (isGranted: boolean) =>
    run(async () => {
      setWanted(isGranted);
      const isSameUser = rememberUser();
      const isAccepted = await sendMarketingConsent(isGranted);
      const user = selectUserInfo(getStore().getState());
      if (!user || !isSameUser()) return;
      if (isAccepted) dispatch(setUserInfo({ ...user, isConsentingToEmailMarketing: isGranted }));
      else showNotice("genericError_withTryAgain");
      // Also after a failure: the choice may have been saved even if the response got lost.
      dispatch(fetchUserInfoRequested({ source: "profile-marketing-consent" }));
    });

  return { toggled: busy ? wanted : isConsenting, disabled: busy, handleMarketingConsentToggle };
}
