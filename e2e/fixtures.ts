/*
 * Provides the test function with a server for each worker and a control object for each test. The
 * server is started once and reset before every test, so tests in a worker share a process but not
 * its earlier state. Its origin becomes the base address of the pages.
 */
import { test as base, expect, type Page } from "@playwright/test";
import { Control } from "../server/testing/Control";
import { startTestServer } from "../server/testing/startTestServer";

interface Options {
  /** Which app the journey uses: the web build, or the phone app in the browser. */
  build: "web" | "phone";
}

export const test = base.extend<{ control: Control }, Options & { server: Control }>({
  build: ["web", { option: true, scope: "worker" }],
  server: [
    async ({ build }, use) => {
      const root =
        build === "web"
          ? (process.env.WEB_ROOT ?? "dist/web")
          : (process.env.PHONE_ROOT ?? "dist/phone");
      const { server, origin } = await startTestServer(root);
      await use(new Control(origin));
      server.kill();
    },
    { scope: "worker" },
  ],
  control: [
    async ({ server }, use) => {
      // Runs even for tests that don't ask for control, because the fixture is automatic.
      await server.reset();
      if (process.env.ANSWER_WAYS === "all") await server.ways("all");
      await use(server);
    },
    { auto: true },
  ],
  context: async ({ context }, use) => {
    const refused: string[] = [];
    context.on("console", (message) => {
      if (message.text().includes("Content Security Policy")) refused.push(message.text());
    });
    await use(context);
    // Checked after the test body, so a refusal fails a test whose own assertions passed.
    expect(refused, "what the page's own policy refused").toEqual([]);
  },
  baseURL: async ({ server }, use) => use(server.origin),
});

export { Control, expect, type Page };
