import { clipboard } from "#/platform/clipboard";
import { sharing } from "#/platform/sharing";
import { EnvironmentConfig } from "#/services/environment";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { showNotice } from "#/texts/eventTexts";

/** Shares the message, with the product's address in it, through the system's share sheet. */
export async function openShareAppDialog({ message }: { message: string }): Promise<void> {
  const text = message.replace("%link%", () => EnvironmentConfig.WEBSITE_URL);
  try {
    const shared = await sharing.shareText(text);
    if (shared) amplitudeLogger.logAppShare("shared", shared.target);
    else amplitudeLogger.logAppShare("dismissed share popup");
  } catch {
    // Some browsers have no share sheet, so the message is copied for the user to paste.
    await clipboard.writeText(text).then(
      () => showNotice("copiedToClipboard"),
      () => {},
    );
  }
}
