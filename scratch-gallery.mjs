import { chromium } from "@playwright/test";
const browser = await chromium.launch({
  executablePath: "/usr/bin/chromium",
  args: ["--autoplay-policy=user-gesture-required"],
});
const page = await browser.newPage({ viewport: { width: 390, height: 800 } });
page.on("console", (m) => console.log("console", m.text()));
page.on("pageerror", (m) => console.log("pageerror", m.message));
await page.addInitScript(() => {
  const play = HTMLMediaElement.prototype.play;
  window.heard = [];
  HTMLMediaElement.prototype.play = function () {
    this.addEventListener("playing", () => window.heard.push(["playing", performance.now()]));
    this.addEventListener("ended", () => window.heard.push(["ended", performance.now()]));
    return play.call(this);
  };
  addEventListener("pointerup", () => window.heard.push(["tap", performance.now()]), true);
});
await page.goto("http://localhost:5151/gallery");
await page.waitForTimeout(2000);
await page.getByText("Buttons", { exact: true }).click();
await page.waitForTimeout(1000);
await page.screenshot({ path: "/tmp/sounds/gallery.png" });
const b = page.getByRole("button", { name: /^ ?$|^(Play|Pause)$/ });
console.log(await b.count());
for (let i = 0; i < 3; i++) {
  await b.first().click();
  await page.waitForTimeout(i ? 1300 : 1500);
}
console.log(JSON.stringify(await page.evaluate(() => window.heard)));
await b
  .nth(2)
  .click()
  .catch((e) => console.log(e.message));
await page.waitForTimeout(800);
await page.screenshot({ path: "/tmp/sounds/gallery2.png" });
await browser.close();
