// For every page here: the terminal's theme, and links that lead back into the terminal.
const asked = new URLSearchParams (location.search);
document.documentElement.className = asked.get ("style") === "black" ? "black" : "white";

// <a data-call="toKPage" data-code="SH600000">: a call of the terminal. Outside of it the link does nothing.
document.addEventListener ("click", event => {
    const link = event.target.closest ("[data-call]");

    if (link && window.qnClient)
        qnClient[link.dataset.call] (link.dataset.code);
});

// Articles name their stock and day in the address. Whatever stands there is shown as text.
function showArticle() {
    const code = /^[A-Z]{2}\w{4,10}$/.test (asked.get ("code")) ? asked.get ("code") : "";
    document.getElementById ("about").textContent =
        [code, asked.get ("day"), asked.get ("n") && "第" + asked.get ("n") + "条"].filter (Boolean).join ("　");

    for (const link of document.querySelectorAll ("[data-code]")) {
        link.dataset.code = code;
        link.hidden = ! code;
    }

    for (const place of document.querySelectorAll (".code"))
        place.textContent = code;
}
