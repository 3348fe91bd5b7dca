// For every page here: the terminal's theme, and links that lead back into the terminal.
const asked = new URLSearchParams (location.search);
document.documentElement.className = asked.get ("style") === "black" ? "black" : "white";

// <a data-call="toKPage" data-code="SH600000">: a call of the terminal. Outside of it the link does nothing.
document.addEventListener ("click", event => {
    const link = event.target.closest ("[data-call]");

    if (link && window.qnClient)
        qnClient[link.dataset.call] (link.dataset.code);
});

// The terminal's answer to a change of the user's stocks.
function getMessagePush (text) {
    const answer = JSON.parse (text);

    if (answer.type !== 1)
        return;

    const note = document.createElement ("div");
    note.className = "answer";
    note.textContent = answer.message || (answer.code ? "操作失败" : "操作成功");
    document.body.append (note);
    setTimeout (() => note.remove(), 2000);
}

// Articles name their stock and day in the address. Whatever stands there is shown as text.
function showArticle() {
    const code = /^[A-Z]{2}\w{4,10}$/.test (asked.get ("code")) ? asked.get ("code") : "";
    const heading = document.querySelector ("h1"), kind = heading.textContent;
    heading.textContent = asked.get ("title") || kind;
    document.getElementById ("about").textContent =
        [asked.get ("title") && kind, code.slice (2), asked.get ("day")].filter (Boolean).join ("　");

    for (const link of document.querySelectorAll ("[data-code]")) {
        link.dataset.code = code;
        link.hidden = ! code;
    }

    for (const place of document.querySelectorAll (".code"))
        place.textContent = code.slice (2);

    if (code && window.qnClient)
        qnClient.requestKData (code, 5);            // day bars; the terminal's panels answer with pushKData
}

// Draws in the screen's own pixels, and again whenever the page changes its size; `draw` reckons in the page's units.
function keepDrawn (canvas, draw) {
    const g = canvas.getContext ("2d");

    onresize = () => {
        const width = canvas.clientWidth, height = canvas.clientHeight;
        canvas.width = Math.round (width * devicePixelRatio);
        canvas.height = Math.round (height * devicePixelRatio);
        g.scale (devicePixelRatio, devicePixelRatio);
        draw (g, width, height);
    };
    onresize();
}

// The latest day bars, as candles under the article's links.
function pushKData (text) {
    const bars = JSON.parse (text).data.slice (-80), canvas = document.getElementById ("chart");

    if (! canvas || bars.length < 2)
        return;

    canvas.hidden = false;
    const low = Math.min (...bars.map (b => b.low)), high = Math.max (...bars.map (b => b.high));
    const style = getComputedStyle (document.documentElement);

    keepDrawn (canvas, (g, width, height) => {
        const step = width / bars.length, y = price => Math.round (8 + (height - 16) * (high - price) / (high - low || 1));

        bars.forEach ((bar, i) => {
            const x = Math.round (step * i), thick = Math.max (1, Math.round (step * 0.7)), rises = bar.close >= bar.open;
            g.fillStyle = style.getPropertyValue (rises ? "--rise" : "--fall");
            g.fillRect (x + (thick >> 1), y (bar.high), 1, Math.max (1, y (bar.low) - y (bar.high)));
            g.fillRect (x, Math.min (y (bar.open), y (bar.close)), thick, Math.max (1, Math.abs (y (bar.open) - y (bar.close))));
        });
    });

    const last = bars[bars.length - 1], change = 100 * (last.close / bars[bars.length - 2].close - 1);
    const price = document.getElementById ("price");
    price.textContent = `最新 ${last.close.toFixed (2)}　${change > 0 ? "+" : ""}${change.toFixed (2)}%`;
    price.style.color = style.getPropertyValue (change < 0 ? "--fall" : "--rise");
}
