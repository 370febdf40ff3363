/*
 * Shows text fields, a search bar and a selector that can be tried out. Several of them share
 * state, so typing in one also changes another. The selector gets a list that is already filtered
 * here, from the same search text that the bar above it edits.
 */
import { useState } from "react";
import { View } from "react-native";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { GenericSelector } from "#/design/inputs/GenericSelector";
import { PlainTextInput } from "#/design/inputs/PlainTextInput";
import { SearchBar } from "#/design/inputs/SearchBar";
import { longWords } from "./longWords";
import { Sample } from "./Sample";

/**
 * The id is what the selector's isDisabled check goes by: number 4 can be seen but not chosen.
 */
const clinics = [
  { id: 1, name: "Emergency room" },
  { id: 2, name: "Maternity ward" },
  { id: 3, name: longWords.german },
  { id: 4, name: "Closed ward" },
];

export function InputSamples() {
  // Shared by "First name" and "Name of the list", so text typed in one appears in both. Only the
  // second sets a maxLength, of 20.
  const [text, setText] = useState("");
  // Has no dot, so the field starts out invalid and its error message can be seen at once. Typing
  // a dot anywhere makes it valid.
  const [mail, setMail] = useState("nurse@ward");
  // Starts filled, so the hidden characters and the button that reveals them can be tried without
  // typing.
  const [password, setPassword] = useState("secret");
  const [search, setSearch] = useState("");
  // Holds the whole entry, so the choice outlasts a search that filters it out of the list.
  const [clinic, setClinic] = useState(clinics[0]);
  // Both sides are lowercased, so "WARD" finds "Maternity ward" and "Closed ward". An empty search
  // is part of every name and leaves the list complete.
  const found = clinics.filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()));
  // The selector stands in a box of fixed height because the gallery around it scrolls and gives
  // it no height to fill.
  return (
    <>
      <Sample title="Fields">
        <AppTextInput
          label="First name"
          value={text}
          onChangeText={setText}
          placeholder="As on your badge"
        />
        <AppTextInput
          label="E-mail"
          value={mail}
          onChangeText={setMail}
          isValid={mail.includes(".")}
          validationErrorMessage="This is not an e-mail address."
          inputMode="email"
        />
        <AppTextInput
          variant="box"
          label="Password"
          value={password}
          onChangeText={setPassword}
          secureTextEntry
          toggleSecureTextEntryAccessibilityLabel="Show password"
        />
        <AppTextInput label="Name of the list" value={text} onChangeText={setText} maxLength={20} />
        <AppTextInput label="User name" value="m.jensen" disabled />
        <PlainTextInput placeholder="A bare input" aria-label="A bare input" />
      </Sample>
      <Sample title="Search" wide>
        <SearchBar
          placeholder="Search for phrases"
          searchString={search}
          onInputChanged={setSearch}
          onSearchClear={() => setSearch("")}
          onSearchCancel={() => setSearch("")}
          showCancel
          alwaysShowCancel
        />
      </Sample>
      <Sample title="Selector" wide>
        <View style={{ height: 420 }}>
          <GenericSelector
            listTitle="Choose your ward"
            listItems={found}
            currentItem={clinic}
            onOptionSelected={setClinic}
            getItemName={({ name }) => name}
            isDisabled={({ id }) => id === 4}
            searchTerm={search}
            setSearchTerm={setSearch}
            searchPlaceholder="Search for wards"
            searchResultsHeader="Results"
            noItemsFoundMessage="No ward has this name"
          />
        </View>
      </Sample>
    </>
  );
}
