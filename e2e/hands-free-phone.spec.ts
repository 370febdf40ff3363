/*
 * Runs the shared conversation tests against the phone build.
 */
import { describeConversations } from "./handsFreeJourneys";
import { test } from "./microphone";

test.use({ build: "phone" });
describeConversations();
