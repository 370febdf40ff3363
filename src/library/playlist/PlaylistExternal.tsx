import { usePhraseCount } from "#/content/usePhraseCount";
import { useNavigation } from "@react-navigation/native";
import { useLayoutEffect } from "react";
import { AppTextPrimary } from "#/design/text/AppText";
import { setRecentlyUsedPlaylist } from "#/discovery/personalizationSection";
import {
  selectCanEditCurrentClinicPlaylists,
  selectCurrentClinic,
} from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { GlobalRoutes, Tabs } from "#/routes/routes";
import type { Playlist } from "#/services/records";
import { getCurrentRouteLogInfoWithParentTab } from "#/services/telemetry/currentRoute";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { ListActionBar } from "../listHeader/ListActionBar";
import { PlaylistByline } from "../listHeader/PlaylistByline";
import { SearchablePhraseList } from "../listHeader/SearchablePhraseList";
import { useInListSearch } from "../listHeader/useInListSearch";
import { useListActions } from "../listHeader/useListActions";
import { getPlaylistImage } from "../playlistImage";
import { usePlaylistPhrases } from "../usePlaylistPhrases";
import { PlaylistFooter } from "./PlaylistFooter";
import { PlaylistTitle } from "./PlaylistTitle";

interface PlaylistExternalProps {
  activePlaylist: Playlist;
  isClinicPlaylist: boolean;
}

export function PlaylistExternal({ activePlaylist, isClinicPlaylist }: PlaylistExternalProps) {
  const { id, name, imageUrl, labels } = activePlaylist;
  const dispatch = useAppDispatch();
  const navigation = useNavigation<AppNavigation>();
  useLayoutEffect(() => navigation.setOptions({ headerTitle: name }), [navigation, name]);

  const clinic = useAppSelector(selectCurrentClinic);
  const canEditClinicPlaylists = useAppSelector(selectCanEditCurrentClinicPlaylists);
  const canEdit = !isClinicPlaylist || canEditClinicPlaylists;
  const phrases = usePlaylistPhrases(labels);
  const phraseCount = usePhraseCount(labels, true);
  const search = useInListSearch(phrases);
  const actions = useListActions(activePlaylist);
  const yourPlaylist = useAppText("yourPlaylist");
  const sharedList = useAppText("sharedList");
  const isInSearchTab =
    getCurrentRouteLogInfoWithParentTab(navigation).parentTab === Tabs.TabSearch;

  const changeIcon = () =>
    navigation.navigate(GlobalRoutes.IconPicker, {
      playlistId: id,
      mode: "immediate",
      currentIconUrl: imageUrl,
      clinicId: isClinicPlaylist ? clinic?.id : undefined,
    });

  return (
    <SearchablePhraseList
      phrases={search.shownPhrases}
      search={search}
      specificColorTheme="playlist"
      extraLogInfo={{ playlistId: id }}
      onPhraseExpandedCallback={() =>
        dispatch(setRecentlyUsedPlaylist({ playlist: { type: "external", id } }))
      }
      header={{
        image: getPlaylistImage(activePlaylist, isClinicPlaylist),
        onImagePress: canEdit ? changeIcon : undefined,
        title: <PlaylistTitle name={name} />,
        subTitle:
          isClinicPlaylist && clinic?.username ? (
            <PlaylistByline name={clinic.username} />
          ) : (
            <AppTextPrimary>{isClinicPlaylist ? sharedList : yourPlaylist}</AppTextPrimary>
          ),
        showSearchBar: phrases.length > 0,
        listInfoComponent: (
          <ListActionBar
            activePlaylist={activePlaylist}
            phraseCount={phraseCount}
            actions={actions}
          />
        ),
      }}
      footerComponent={
        isInSearchTab ? null : (
          <PlaylistFooter
            playlist={activePlaylist}
            isClinicPlaylist={isClinicPlaylist}
            canEdit={canEdit}
            hasPhrases={phraseCount > 0}
            onChangeIcon={changeIcon}
          />
        )
      }
    />
  );
}
