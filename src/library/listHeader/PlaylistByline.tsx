import { AppTextBoldPrimary, AppTextPrimary } from "#/design/text/AppText";
import { extractAppTextElements, fillPlaceholders, useAppText } from "#/texts/appText";

/** Under a playlist's title: whose it is. */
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
