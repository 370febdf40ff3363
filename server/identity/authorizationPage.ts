/*
 * Builds the HTML of the sign-in form and of the page that refuses a request. Both go through one
 * shell, which holds the styles inline, so a page needs no other file. Values from a request are
 * escaped where they are put in. The shell escapes the title, but takes the body as finished
 * markup.
 */
import { escapeHtml } from "../http/escapeHtml";

const style = `
:root { color-scheme: light dark; --line: #8a94a6; --main: #1f5fbf; --onmain: #fff; --wrong: #b3261e }
@media (prefers-color-scheme: dark) { :root { --main: #9cc2ff; --onmain: #0b1a30; --wrong: #ffb4ab } }
* { box-sizing: border-box }
body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 1rem/1.5 system-ui, sans-serif }
main { width: min(26rem, 100%); padding: 2rem 1.5rem }
h1 { margin: 0 0 .5rem; font-size: 1.5rem; line-height: 1.25 }
p { margin: 0 0 1.5rem; overflow-wrap: anywhere }
label { display: block; margin-bottom: .25rem; font-weight: 600 }
input { width: 100%; min-height: 3rem; padding: 0 .75rem; border: 1px solid var(--line); border-radius: .5rem; font: inherit }
.wrong { margin: .5rem 0 0; color: var(--wrong) }
.buttons { display: flex; flex-wrap: wrap; gap: .75rem; margin-top: 1.5rem }
button { flex: 1 1 8rem; min-height: 3rem; border: 1px solid var(--main); border-radius: .5rem; background: none; color: var(--main); font: inherit; font-weight: 600; cursor: pointer }
button.main { background: var(--main); color: var(--onmain) }
:focus-visible { outline: 3px solid var(--main); outline-offset: 2px }`;

/**
 * `body` goes in unescaped, because it is markup. Callers have to escape the values in it first.
 */
function page(title: string, body: string): string {
  return `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${escapeHtml(title)}</title>
<style>${style}</style>
</head>
<body><main><h1>${escapeHtml(title)}</h1>${body}</main></body>
</html>`;
}

export function refusalPage(reason: string): string {
  return page("This sign-in can't go on", `<p>${escapeHtml(reason)}</p>`);
}

/** `carried` are values of the request that the form sends back. */
export function authorizationPage(
  carried: Record<string, string>,
  email: string,
  wrong?: string,
): string {
  // The form has no `action`, so it posts to its own address, and these fields carry the request's
  // values to the POST handler. Names are escaped as well as values, since both end up inside
  // quoted attributes.
  const hidden = Object.entries(carried)
    .map(
      ([name, value]) =>
        `<input type="hidden" name="${escapeHtml(name)}" value="${escapeHtml(value)}">`,
    )
    .join("");
  // Set only along with the message, since `aria-describedby` has to point to an element that
  // exists: the paragraph with the id `wrong`.
  const described = wrong ? ` aria-invalid="true" aria-describedby="wrong"` : "";
  return page(
    "Sign in",
    `
<p>“${escapeHtml(carried.client_id ?? "")}” asks who you are. It gets your e-mail address.</p>
<form method="post">${hidden}
<label for="email">E-mail address</label>
<input id="email" name="email" type="email" autocomplete="username" required autofocus value="${escapeHtml(email)}"${described}>
${wrong ? `<p class="wrong" id="wrong" role="alert">${escapeHtml(wrong)}</p>` : ""}
<div class="buttons">
<button class="main" name="answer" value="allow">Allow</button>
<button name="answer" value="cancel" formnovalidate>Cancel</button>
</div>
</form>`,
  );
}
