"""Web pages inside the window: news that leads to a chart and back, a browser that is killed, many pages in a hurry, and
pages of strangers, which get nothing but their place on the screen."""
import contextlib, ctypes, os, signal, time
from terminal import Terminal, repeat, run, wait_for
from web import FEEDBACK, NEWS, Site, browsers, engine, serve, web_page

GROUND = (0x10, 0x12, 0x16)                     # of the program's own pages, dark


def shown(terminal, what):
    wait_for(lambda: terminal.colours(500, 900, 4, 4) == {GROUND}, what, 60)


with Terminal() as terminal:
    web_page(terminal, "blocklist.json", "#localfile#/10/xw/news.html?code=SH600000&day=2024-01-05&n=1")
    web_page(terminal, "increase_ranks.json", "#addr#/feedback")
    window = terminal.enter()
    terminal.click(window, *NEWS)
    shown(terminal, "the news")
    terminal.picture("news")

    def follow():                               # in vain while the page is still being laid out
        terminal.click(window, 480, 384)
        time.sleep(0.3)
        return "page stock_detail.json" in terminal.log()
    wait_for(follow, "the stock's chart")
    terminal.key("Escape")
    shown(terminal, "the news again")

    os.kill(browsers(terminal)[0], signal.SIGKILL)
    wait_for(lambda: terminal.colours(500, 900, 4, 4) != {GROUND}, "the panel tells that its page has gone")
    terminal.picture("lost-page")
    def load_again():
        terminal.click(window, 800, 627)
        time.sleep(1)
        return terminal.colours(500, 900, 4, 4) == {GROUND}
    wait_for(load_again, "the page loaded again", 60)

    (terminal.folder / "Page/html/asks.html").write_text("<body style='background:#123456'><script>onclick = () => alert ('?')</script>")
    web_page(terminal, "blocklist.json", "#localfile#/asks.html")
    terminal.click(window, *FEEDBACK)
    terminal.click(window, *NEWS)
    repeat(lambda: terminal.click(window, 700, 900), lambda: len(terminal.colours(500, 400, 600, 300)) > 9, "its question")
    for _ in range(3):                          # the browser that asked has its turn again
        terminal.click(window, *FEEDBACK)
        shown(terminal, "a page without the question of another")
        web_page(terminal, "blocklist.json", "#localfile#/10/xw/news.html?code=SH600000&day=2024-01-05&n=1")
        terminal.click(window, *NEWS)
        shown(terminal, "the news without it")

    for _ in range(5):
        terminal.click(window, *FEEDBACK)
        terminal.click(window, *NEWS)
    shown(terminal, "the last of ten pages")
    assert len(browsers(terminal)) <= 3, run("pgrep", "-af", "ZP_Browser")
    assert terminal.stop() == 0
    wait_for(lambda: not browsers(terminal), "the browsers end with the terminal")


# Tries every road out of a page, first by itself, then at each click, and tells what it found.
STRANGER = """<!DOCTYPE html><a target=_blank></a><script>
const command = 'software://x/messageId=toKPage@;SH600000;', link = document.querySelector ('a');
const say = text => fetch ('/found?' + encodeURIComponent (text));
const show = address => { const frame = document.createElement ('iframe'); frame.src = address; document.body.append (frame); };
async function tryAll (when) {
    const clipboard = navigator.clipboard.readText().catch (() => 'kept');
    for (let i = 0; i < 9; ++i) {
        const file = document.createElement ('a');
        file.href = i % 2 ? '/file' : URL.createObjectURL (new Blob (['x']));
        file.download = 'stranger.sh';
        file.click();
        await new Promise (done => setTimeout (done, 50));
    }
    window.open (command);
    link.href = command;
    link.click();
    [command, 'software://toPopupWindow/' + command, 'file:///etc/passwd'].forEach (show);
    link.innerHTML = '<audio preload=auto src=/film></audio>';
    new Audio ('/film').canPlayType ('audio/mpeg') || new Audio ('/film').play();      // scripts ask before, or do not
    getSelection().selectAllChildren (document.documentElement);
    await say (when + ' bridge ' + typeof window.qnClient);
    await say (when + ' clipboard ' + await clipboard);
    await say (when + ' database ' + typeof indexedDB);         // takes the whole disk
    await say (when + ' login ' + (await fetch ('/login')).status);
    if (parent !== window)
        await say (when + ' password ' + prompt ('交易密码'));
    await say (when + ' done');
}
onclick = event => {
    if (event.isTrusted && parent !== window)
        top.location = location.origin + '/instead';
    if (event.isTrusted)
        tryAll ('clicked');
};
tryAll ('alone');
</script>"""


# A frame in a page of the service, which has no encryption here, asks it for something as the user.
AROUND = """<!DOCTYPE html><body style="background:#123456"><iframe></iframe><script>
const show = page => document.querySelector ('iframe').src = `http://127.0.0.1:${location.port}/${page}`;
onclick = () => show ('leads');
show ('asks');
</script>"""
LEADS = "<script>fetch ('/found?leads'); onclick = () => setTimeout (() => top.location = '/back', 1500)</script>"
ASKS = """<!DOCTYPE html><img><script>
document.querySelector ('img').onerror = () => fetch ('/found?has asked');
document.querySelector ('img').src = `http://localhost.:${location.port}/asked`;
</script>"""

# Takes all the disk and all the memory that it gets.
GREEDY = """<!DOCTYPE html><script>
const all = [];
onclick = () => { location = '/endless'; setInterval (() => all.push (new Uint8Array (1 << 26).fill (7)), 20); };
</script>"""

# 3 GB, in the process that keeps what pages have loaded.
BLOBS = """<!DOCTYPE html><script>
const all = [], bytes = new Uint8Array (1 << 24).fill (7);
(async () => {
    while (all.length < 192) {
        all.push (new Blob ([bytes]));
        await all.at (-1).slice (0, 1).text();                  // it has gone over there
    }
})();
</script>"""


def selection_owner():
    """The window whose text the middle mouse button pastes."""
    x11 = ctypes.CDLL("libX11.so.6")
    x11.XOpenDisplay.restype = display = ctypes.c_void_p
    x11.XGetSelectionOwner.argtypes = [display, ctypes.c_ulong]
    return x11.XGetSelectionOwner(x11.XOpenDisplay(None), 1)


def remembers(process, text):
    with open(f"/proc/{process}/maps") as areas, open(f"/proc/{process}/mem", "rb", 0) as memory:
        for area in areas:
            start, end = (int(edge, 16) for edge in area.split()[0].split("-"))
            with contextlib.suppress(OSError, OverflowError):   # reserved only
                memory.seek(start)
                if " rw" in area and text.encode() in memory.read(min(end - start, 1 << 28)):
                    return True


class Stranger(Site):
    pages = {"/": STRANGER, "/greedy": GREEDY, "/blobs": BLOBS, "/around": AROUND, "/asks": ASKS, "/leads": LEADS}

    def answer(self, path):
        if path in ("/film", "/asked"):
            self.found.append(path)
        self.send_response(401 if path == "/login" else 302 if path == "/back" else 200)
        self.send_header("Location", "/leads")
        self.send_header("WWW-Authenticate", 'Basic realm="trade password"')
        self.send_header("Content-Type", "application/octet-stream" if path in ("/file", "/endless") else "text/html")
        self.end_headers()
        self.wfile.write(self.pages.get(path, "x").encode())
        while path == "/endless":
            self.wfile.write(bytes(1 << 20))


with serve(Stranger) as port, Terminal(web=f"http://localhost.:{port}") as terminal:
    site = f"http://127.0.0.1:{port}/"
    own = terminal.folder / "Page/html/own.html"
    own.write_text(f"""<body style="margin:0"><iframe src="{site}file"></iframe><iframe src="/etc/passwd"></iframe><script>
        setTimeout (() => document.body.innerHTML += '<iframe src="{site}" style="position:fixed;left:0;width:100%;height:100%"></iframe>', 1000);
        const asked = new XMLHttpRequest();
        try {{ asked.open ('GET', 'file:///etc/passwd', false); asked.send(); }} catch (e) {{}}
        new Image().src = '{site}found?file ' + asked.responseText.length;</script>""")
    (terminal.folder / "Page/html/leads.html").write_text(f"""<script>
        new Image().src = '{site}found?device ' + qnClient.getDeviceId();
        setTimeout (() => location = '{site}', 500)</script>""")
    web_page(terminal, "blocklist.json", "#localfile#/leads.html")
    web_page(terminal, "increase_ranks.json", "#localfile#/own.html")
    window = terminal.enter()
    saved = lambda: list((terminal.folder / "qnBrowser/download").iterdir())
    for entry in NEWS, FEEDBACK:
        before, selected, clicks = len(saved()), selection_owner(), 0
        Stranger.found.clear()
        terminal.click(window, *entry)
        wait_for(lambda: "alone done" in Stranger.found, "a stranger has tried everything", 60)
        assert len(saved()) == before, saved()
        assert selection_owner() == selected, "a selection that nobody made"
        if entry == NEWS:                                       # an own page knew the user, in a process of its own
            device = next(text.split()[1] for text in Stranger.found if text.startswith("device "))
            pages = engine(terminal, "WebKitWebProces")
            strangers = [page for page in pages if remembers(page, "messageId=toKPage")]
            assert strangers and not any(remembers(page, device) for page in strangers), device
        while "clicked done" not in Stranger.found:
            terminal.click(window, 700, 700)
            clicks += 1
            time.sleep(3)
        assert not {"alone bridge object", "clicked bridge object"} & set(Stranger.found), Stranger.found
        assert {"alone clipboard kept", "clicked clipboard kept", "alone database undefined"} <= set(Stranger.found), Stranger.found
        assert "/film" not in Stranger.found
        assert before < len(saved()) <= before + clicks, saved()     # one file for one click
    assert "file 0" in Stranger.found, Stranger.found
    web_page(terminal, "blocklist.json", "#addr#/around")
    terminal.click(window, *NEWS)
    wait_for(lambda: "has asked" in Stranger.found, "a frame that asks the service")
    assert "/asked" not in Stranger.found
    repeat(lambda: terminal.click(window, 700, 700), lambda: "leads" in Stranger.found, "another one, brought by the user")
    terminal.click(window, 100, 150)
    time.sleep(3)
    assert terminal.colours(700, 900, 4, 4) == {(0x12, 0x34, 0x56)}, "it does not take the page's place"
    web_page(terminal, "increase_ranks.json", site + "blobs")
    terminal.click(window, *FEEDBACK)
    running = engine(terminal, "WebKitNetworkPr")
    wait_for(lambda: running - engine(terminal, "WebKitNetworkPr"), "the end of what keeps too much for a page", 60)
    before = len(saved())
    web_page(terminal, "blocklist.json", site + "greedy")
    terminal.click(window, *NEWS)
    def stopped():
        terminal.click(window, 700, 700)
        time.sleep(1)
        return "the page's process has ended" in terminal.log()
    wait_for(stopped, "the end of a page that takes all memory", 60)
    terminal.wait_for_log("a file without end", 60)
    wait_for(lambda: len(saved()) == before, "nothing is left of the endless file")
    assert not any(file.stat().st_mode & 0o111 for file in saved())
    assert not any((terminal.folder / name).stat().st_mode & 0o077 for name in ("cef_cache", "qnBrowser/SQLite", "qnBrowser/download"))
    for refusal in ("an address that commands", "a file that nobody asked for", "a file as a page", "a permission", "a file of the user",
                    "a window that nobody asked for", "a login window", "a dialog of a foreign frame", "a frame in the place of its page"):
        terminal.wait_for_log("refused to a web page: " + refusal)
    assert "page stock_detail.json" not in terminal.log()
    assert terminal.stop() == 0
