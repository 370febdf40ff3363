import Heart from "lucide-react-native/icons/heart";
import Star from "lucide-react-native/icons/star";
import { MenuSection } from "#/design/cards/MenuSection";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import { atomColors } from "#/design/tokens/atomColors";
import { storeReview } from "#/platform/storeReview";
import { AppRater } from "#/services/storeReview";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";
import { openShareAppDialog } from "./help/shareApp";

const look = { width: 24, height: 24, color: atomColors.T80LMRTealDark };

async function openStoreListing() {
  if (!(await AppRater.rate())) showNotice("genericError_withTryAgain");
}

/** Shares the app, and rates it where it comes from a store. */
export function AppSection() {
  const message = useAppText("shareAppMessage");
  const rate = useAppText("rateOurApp");
  return (
    <MenuSection title={useAppText("appSection")}>
      <PlainMenuItem
        text={useAppText("shareAppLabel")}
        icon={<Heart {...look} />}
        onPressed={() => void openShareAppDialog({ message })}
      />
      {storeReview.hasStoreListing() && (
        <PlainMenuItem
          text={rate}
          icon={<Star {...look} />}
          onPressed={() => void openStoreListing()}
        />
      )}
    </MenuSection>
  );
}
