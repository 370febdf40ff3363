import { AppTextBoldPrimary, AppTextPrimary } from "#/design/text/AppText";
import { extractAppTextElements, fillPlaceholders, useAppText } from "#/texts/appText";

/** The owner's name under a playlist's title. */
export function PlaylistByline({ name }: { name: string }) {
  const byline = useAppText("playlist_playlistByName");
  const pieces = extractAppTextElements(fillPlaceholders(byline, { name }));
  return (
    <AppTextPrimary aria-label={pieces.map(({ text }) => text).join("")}>
      {pieces.map(({ text, type, typeOrder }) =>
        type === "Emphasis" ? (
          <AppTextBoldPrimary key={`${type}${typeOrder}`}>{text}</AppTextBoldPrimary>
        ) : (
          text
        ),
      )}
    </AppTextPrimary>
  );
}
