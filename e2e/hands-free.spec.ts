import { describeConversations } from "./handsFreeJourneys";
import { test } from "./microphone";

test.use({ build: "web" });
describeConversations();
