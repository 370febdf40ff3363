import { View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";

/** The address that a flow concerns, where it can't be changed. */
export function OwnAddress({ email }: { email: string }) {
  return (
    <View>
      <AppTextBoldSecondary>{useAppText("email")}</AppTextBoldSecondary>
      <AppTextSecondary>{email}</AppTextSecondary>
    </View>
  );
}
