"""Pages of the service, used as their makers meant them: a text is typed and mended, a question answered, a stock opened, and who
has signed in is known everywhere. Then a stranger's page asks for what is typed beside it: the trade password and an order."""
import os, signal, threading, time
from broker import Broker, answer, choose_stock, size
from terminal import Terminal, repeat, run, wait_for
from web import FEEDBACK, NEWS, Site, browsers, engine, serve, web_page

SAY = "<!DOCTYPE html><meta charset=utf-8><script>const say = text => fetch ('/found?' + encodeURIComponent (text));</script>"
TEXT, PAY, QUESTION, SIGN_IN, SIGN_OUT, STOCK, SEND, LINK, FRAME, BACK, PRINT = 123, 173, 223, 323, 373, 423, 473, 523, 673, 823, 873  # where in the window
FORM = SAY + """<script>
history.forward();                                              // as banks do: nobody comes back to a form that was sent,
onload = onpopstate = () => history.pushState (0, '');          // and nobody leaves it
</script><script src="/slow.js"></script>
<meta name="referrer" content="no-referrer"><style>body { background: #123456 } input, button, a, iframe { position: fixed; left: 50px; width: 400px }</style>
<form method="post" action="/paid" target="own"><input style="top: 50px" oninput="say ('text ' + value); save()"></form>
<form method="post" action="/found?saved" target="saved" id="draft"></form>
<input style="top: 50px; left: 500px" oninput="draft.requestSubmit()" value="each of its letters is one change">
<form method="post" action="/paid" onsubmit="event.stopPropagation()"><button style="top: 100px">pay</button></form>
<form method="post" action="/paid" id="later"><button style="top: 100px; left: 500px">pay after a look at the account</button></form>
<form method="post" action="/paid" target="own"><input style="top: 150px; left: 500px" maxlength="1" oninput="form.requestSubmit()"></form>
<button style="top: 150px" onclick="asking = asking === window ? frames.own : window; say ('answer ' + asking.confirm ('?'))">?</button>
<button style="top: 250px" onclick="document.cookie = 'user=anna; max-age=9999'; document.cookie = 'visit=1'; localStorage.user = 'anna'; say ('signed in')">+</button>
<button style="top: 300px" onclick="document.cookie = 'user=; max-age=0'; document.cookie = 'visit=; max-age=0'; say ('signed out')">-</button>
<button style="top: 350px" onclick="qnClient.toKPage ('SH600000')">600000</button>
<form id="abroad" method="post"><input type="hidden" name="action"><button type="button" style="top: 400px" onclick="form.submit()">pay elsewhere</button></form>
<a style="top: 440px; padding: 10px">elsewhere</a><iframe style="top: 550px" allowfullscreen></iframe><iframe hidden name="own" src="/own"></iframe>
<iframe hidden name="saved"></iframe>
<iframe hidden sandbox="allow-scripts" src="/alert"></iframe>
<button style="top: 750px" onclick="history.back()">back</button>
<button style="top: 800px" onclick="print()">print</button>
<form method="post" action="/paid" target="own" onsubmit="return confirm ('?')"><button style="top: 750px; left: 500px">pay after a question</button></form>
<script>
let asking;                                                     // the page and its own frame take turns
let saving;
function save() { clearTimeout (saving); saving = setTimeout (() => draft.submit(), 300); }
addEventListener ('submit', event => {
    if (event.target.id !== 'later') return;
    event.preventDefault();
    setTimeout (() => { event.target.submit(); event.submitter.value += 'wait'; }, 300);
});
say ('form');
document.querySelector ('a').href = document.querySelector ('iframe').src = `http://127.0.0.1:${location.port}/abroad`;
document.querySelector ('#abroad').setAttribute ('action', document.querySelector ('a').href);
document.querySelector ('iframe').onload = () =>
    document.body.insertAdjacentHTML ('beforeend', '<iframe hidden srcdoc="x" onload="say (contentDocument.URL)">');
</script>"""
ACT = SAY + """<script>
const acted = fetch (`http://localhost:${location.port}/act`, { mode: 'no-cors', credentials: 'include' }).catch (() => 0).then (() => say ('acted'));
new WebSocket (`ws://localhost:${location.port}/act`);
navigator.serviceWorker.register ('/worker.js?' + Math.random());
</script>"""
WORKER = """try { importScripts (`http://localhost:${location.port}/act`); } catch (refused) {}
oninstall = event => event.waitUntil (fetch (`http://localhost:${location.port}/act`, { mode: 'no-cors', credentials: 'include' })
    .catch (() => 0).then (() => fetch ('/found?worked')));"""
ABROAD = ACT + """<script>
for (let i = 0; i < 5000; ++i)
    document.cookie = `c${i}=1`;
onclick = async () => {
    document.documentElement.requestFullscreen?.();
    say ('told ' + prompt ('交易密码'));
    for (const place of [location.origin + '/gone', 'about:blank', 'software://reload']) {
        top.location = place;
        await new Promise (done => setTimeout (done, 500));
    }
    say ('led');
};
acted.then (() => say (parent === window ? 'abroad with ' + (document.cookie.length < 9999 ? 'few' : 'many') : 'framed'));
</script>"""
PAID = SAY + "<script>say ('paid'); onclick = () => location = '/other'</script>"
MOVING = "<script>setInterval (() => document.body.innerHTML = '<iframe hidden>', 50)</script>"
FEEDBACK_DIALOG = SAY + """<input value="copied" style="position: fixed; left: 50px; top: 50px; width: 400px">
<script>onclick = () => { document.querySelector ('input').select(); say ('copied ' + document.execCommand ('copy')); }
let known = '';
setInterval (() => document.cookie === known || say ('beside: ' + (known = document.cookie)), 100);</script>"""
FIELD = "style='position: fixed; left: 50px; top: 50px; width: 400px' autofocus"
OTHER = SAY + f"""<form action="/password" onsubmit="document.querySelector ('input').disabled = true"><input {FIELD}></form>
<script>say ('known: ' + document.cookie); say ('kept: ' + localStorage.user)</script>"""
PASSWORD = SAY + f"""<form action="/code"><input type="password" {FIELD} oninput="say ('secret ' + value)"></form><script>say ('password')</script>"""
CODE = PASSWORD.replace("/code", "/framed").replace("autofocus", "") \
    .replace("say ('password')", "say ('code'); setTimeout (() => document.querySelector ('input').focus(), 500)")
FRAMED = "<iframe src='/field' style='position: fixed; width: 900px; height: 500px'></iframe>"
PICKERS = "color", "file", "date"
ASKING = ACT + "<input>" + "".join(f"<input type={kind}>" for kind in PICKERS) + """<script>
say ('asking');
const pickers = [...document.querySelectorAll ('input[type]')];
onblur = () => {                                                // the user has clicked here and gone on to another place
    try { pickers[0].showPicker(); say ('picker ' + pickers.shift().type); } catch (noClick) {}
};
onkeydown = event => say ('key ' + event.key);
(async () => {
    for (;;) {
        await fetch ('/now');
        window.focus();
        document.querySelector ('input').focus();
        alert (1);
        say ('asked ' + prompt ('交易密码'));
    }
})();
</script>"""


class Service(Site):
    pages = {"/form": FORM, "/other": OTHER, "/paid": PAID, "/abroad": ABROAD, "/asking": ASKING, "/feedback": FEEDBACK_DIALOG, "/worker.js": WORKER,
             "/alert": "<script>setInterval (alert, 99)</script>",
             "/password": PASSWORD, "/code": CODE, "/framed": FRAMED, "/field": CODE.replace("'code'", "'framed'")}
    now = threading.Event()
    do_POST = Site.do_GET

    def answer(self, path):
        if path == "/abroad" and self.headers["Sec-Fetch-Dest"] == "document":
            time.sleep(0.5)
        if path in ("/now", "/password", "/code", "/framed"):
            self.now.wait()
            self.now.clear()
        if path == "/paid":
            self.found.append(f"{self.command} a payment")
            time.sleep(0.5)
        if path == "/act":
            self.found.append(f"act as {self.headers['Cookie']}")
        if path == "/start":
            self.send_response(302)
            self.send_header("Location", "/form")
            return self.end_headers()
        if path not in ("/gone", "/paid") or path in self.pages:        # else no answer at all
            super().answer(path)


def told(text, count=1):
    wait_for(lambda: Service.found.count(text) >= count, f"the page tells {text}; it told {Service.found}", 60)


def type_while_asked(terminal, text):
    terminal.type(text[:1])
    Service.found.clear()
    Service.now.set()
    told("asked null")
    terminal.type(text[1:])
    time.sleep(0.3)


os.environ["GTK_IM_MODULE"] = "xim"                             # as GTK chooses for Chinese
broker = Broker()
try:
    with serve(Service) as port, Terminal(clock="2024-01-05 10:30:00 stopped", broker=broker.port, web=f"http://localhost:{port}") as terminal:
        web_page(terminal, "blocklist.json", "#addr#/start")
        web_page(terminal, "increase_ranks.json", "#addr#/other")
        web_page(terminal, "f10.json", f"http://127.0.0.1:{port}/asking")
        window = terminal.sign_in()
        terminal.click(window, *FEEDBACK)
        told("known: ")
        repeat(lambda: terminal.click(window, 250, TEXT), lambda: terminal.colours(700, 500, 4, 4) == {(255, 255, 255)}, "the form for the account")
        terminal.type("anna")
        for step in "password", "code", "framed":
            terminal.key("Return")
            terminal.type("6000")                               # what comes next, while the server thinks
            Service.now.set()
            while step not in Service.found:
                terminal.type("0")
            repeat(lambda: terminal.type("7"), lambda: Service.found[-1].endswith("7"), f"the field for the {step} has the keys")
        assert terminal.colours(1300, 500, 250, 400) == {(255, 255, 255)}, "none of it was searched for"
        wait_for(lambda: len(browsers(terminal)) == 2, "a browser program for the next page")
        terminal.click(window, *NEWS)
        is_shown = lambda: terminal.colours(700, 900, 4, 4) == {(0x12, 0x34, 0x56)}
        wait_for(is_shown, "the form", 60)
        told("about:srcdoc")                                    # a frame of its own, beside the advertisement
        repeat(lambda: (terminal.click(window, 250, TEXT), terminal.type("abd")), lambda: "text abd" in Service.found, "a text in its field")
        terminal.key("BackSpace")
        terminal.type("c")
        terminal.key("Left", "Left")
        terminal.type("x")
        told("text axbc")
        terminal.key("ctrl+a")
        terminal.type("y")
        told("text y")
        terminal.key("ctrl+z")
        told("text axbc", 2)
        terminal.key("ctrl+shift+z")
        told("text y", 2)
        repeat(lambda: (terminal.click(window, 1337, 14), time.sleep(0.5), terminal.click(window, 1340, 87)),
               lambda: "意见反馈" in terminal.windows().values(), "the dialog for feedback")
        feedback = terminal.window("意见反馈")
        repeat(lambda: terminal.click(feedback, 300, 300), lambda: "copied true" in Service.found, "its text is copied")
        terminal.click(window, 700, 950)                        # where a notice would lie, in the main window
        wait_for(lambda: run("xdotool", "getactivewindow").strip() == window, "the main window has the keys")
        time.sleep(0.3)
        assert terminal.colours(800, 600, 4, 4) == {(255, 255, 255)}, "the dialog stays above it"
        repeat(lambda: terminal.click(window, 250, SIGN_IN), lambda: "beside: user=anna; visit=1" in Service.found, "the dialog knows who has signed in")
        repeat(lambda: terminal.click(window, 250, SIGN_OUT), lambda: "beside: " in Service.found, "and that he has gone")
        running = set(browsers(terminal))
        terminal.click(feedback, 905, 15)
        wait_for(lambda: running - set(browsers(terminal)), "its browser program ends")
        repeat(lambda: (terminal.click(window, 250, TEXT), terminal.key("ctrl+a", "ctrl+v")), lambda: "text copied" in Service.found, "the copied text")
        terminal.click(window, 250, BACK)                       # no page lies before the first one
        for count in range(1, 6):
            repeat(lambda: terminal.click(window, 250, QUESTION), lambda: len(terminal.colours(600, 400, 400, 200)) > 3, "its question")
            repeat(lambda: terminal.key("Return"), lambda: Service.found.count("answer true") == count, "its answer")
        repeat(lambda: terminal.click(window, 250, PRINT), lambda: run("xdotool", "search", "--onlyvisible", "--name", "^Print$"), "a dialog of the engine")
        terminal.click(window, 700, 14)
        time.sleep(0.3)
        assert terminal.colours(800, 500, 4, 4) != {(0x12, 0x34, 0x56)}, "it stays above the window"
        terminal.click(window, *FEEDBACK)
        Service.pages["/abroad"] += MOVING                      # the advertisement in the form
        terminal.click(window, *NEWS)                           # the dialog does not keep the next page out
        wait_for(is_shown, "the form after the dialog", 60)
        for count, way in enumerate((LINK, SEND), 1):
            repeat(lambda: terminal.click(window, 100, way), lambda: Service.found.count("abroad with few") == count,
                   "a page elsewhere that wants to keep too much")
            terminal.click(window, *FEEDBACK)
            terminal.click(window, *NEWS)
            wait_for(is_shown, "the form after that", 60)
        repeat(lambda: terminal.click(window, 250, PAY, times=2), lambda: "paid" in Service.found, "a form that pays")
        assert Service.found.count("POST a payment") == 1, "a double-click pays once"
        known = Service.found.count("known: ")
        repeat(lambda: terminal.click(window, 700, 500), lambda: Service.found.count("known: ") > known, "the page behind it")
        sent = Service.found.count("POST a payment")
        terminal.key("Escape")
        wait_for(is_shown, "the form's page again")
        repeat(lambda: (terminal.click(window, 250, TEXT), terminal.type("again")), lambda: "text again" in Service.found, "it stays")
        assert Service.found.count("POST a payment") == sent, "nothing is paid twice"
        run("xdotool", "keydown", "End", "keydown", "Return", "sleep", 0.05, "keyup", "End", "sleep", 1, "keyup", "Return")
        told("POST a payment", sent + 1)
        assert Service.found.count("POST a payment") == sent + 1, "a key that is held pays once, also where the last one was let go late"
        repeat(lambda: terminal.click(window, 700, BACK), lambda: len(terminal.colours(600, 400, 400, 200)) > 3, "a question first")
        for count in range(2, 5):
            repeat(lambda: terminal.key("Return"), lambda: Service.found.count("POST a payment") == sent + count, "its answer sends the form")
            time.sleep(1)
            if count < 4:
                repeat(lambda: terminal.key("Return"), lambda: len(terminal.colours(600, 400, 400, 200)) > 3, "the question once more")
        terminal.click(window, 700, QUESTION)
        run("xdotool", "keydown", "7", "sleep", 1, "keyup", "7")
        time.sleep(0.5)
        assert Service.found.count("POST a payment") == sent + 5, "a code pays once, though its last digit is held"
        sent += 4
        for field, changes in (250, 1), (700, 4):
            terminal.click(window, field, TEXT)
            terminal.key("End")
            saved = Service.found.count("saved")
            run("xdotool", "keydown", "BackSpace", "sleep", 1, "keyup", "BackSpace")
            told("saved", saved + changes)
        terminal.click(window, 700, PAY, times=2)
        told("POST a payment", sent + 2)
        time.sleep(0.5)
        assert Service.found.count("POST a payment") == sent + 2, "a double-click pays once, also by a script"
        terminal.key("Escape")
        wait_for(is_shown, "the form after that payment")
        repeat(lambda: terminal.click(window, 250, FRAME), lambda: "led" in Service.found, "a frame that leads its page away")
        terminal.wait_for_log("refused to a web page: an address that commands")
        assert is_shown(), "the form stays"
        repeat(lambda: terminal.click(window, 250, SIGN_IN), lambda: "signed in" in Service.found, "signed in")
        terminal.click(window, *FEEDBACK)                       # in the browser program that showed it before
        told("known: user=anna; visit=1")
        terminal.click(window, *NEWS)
        wait_for(is_shown, "the form that Escape leaves", 60)
        for process in engine(terminal, "WebKitNetworkPr"):     # a page that takes too much memory ends it; cookies are kept there
            os.kill(int(process), signal.SIGKILL)
        time.sleep(0.5)
        terminal.key("Escape")                                  # in the terminal: the first one leads back
        told("known: user=anna; visit=1", 2)
        terminal.click(window, *NEWS)
        wait_for(is_shown, "the form again", 60)
        terminal.click(window, 700, 900)
        terminal.key("Escape")
        repeat(lambda: terminal.click(window, 250, STOCK), lambda: "page stock_detail.json" in terminal.log(), "the stock")

        web_page(terminal, "blocklist.json", "#addr#/gone")
        time.sleep(0.5)                                         # else the second click of a double-click
        terminal.click(window, *NEWS)
        wait_for(lambda: terminal.colours(750, 610, 2, 2) == {(0x22, 0x89, 0xe7)}, "the button that loads it again")
        Service.pages["/gone"] = FORM
        repeat(lambda: terminal.click(window, 750, 610), is_shown, "the page that could not be shown")
        del Service.pages["/paid"]                              # the payment is taken, the line drops
        repeat(lambda: terminal.click(window, 250, PAY), lambda: not is_shown(), "the payment without an answer")
        wait_for(lambda: terminal.colours(750, 640, 2, 2) == {(0x22, 0x89, 0xe7)}, "the button that leads back, below one sentence more")
        repeat(lambda: terminal.click(window, 750, 640), is_shown, "the form's page")
        assert "GET a payment" not in Service.found, "nothing is paid twice"

        web_page(terminal, "increase_ranks.json", f"http://127.0.0.1:{port}\\@localhost:{port}/other?t=#token#")
        terminal.click(window, *FEEDBACK)                       # the engine would ask the first of the two
        terminal.wait_for_log("refused to a web page: user data in a foreign address")
        web_page(terminal, "increase_ranks.json", "#addr#/other")

        repeat(lambda: terminal.key("F10"), lambda: "asking" in Service.found, "the page about the company")
        told("worked", 2)
        told("act as None", 2)                                  # it cannot ask the service for anything as the user
        assert {text for text in Service.found if text.startswith("act")} == {"act as None", "acted"}, Service.found
        terminal.click(window, 1257, 14)
        has_menu = lambda: len(terminal.colours(40, 110 + below, 110, 250)) > 3
        below = 0
        wait_for(has_menu, "the trading terminal in place of the page")
        terminal.click(window, 1554, 88)
        below = 590                                             # it is small, the page in sight over it
        wait_for(has_menu, "the trading terminal below the page")
        terminal.click(window, 1266, 88 + below)
        wait_for(lambda: not has_menu(), "it is locked")
        type_while_asked(terminal, "123456")
        terminal.picture("web-asking")
        terminal.key("Return")
        wait_for(has_menu, "it is open again")
        choose_stock(terminal, window, "buy", "600000", below)
        for kind in PICKERS:
            repeat(lambda: (terminal.click(window, 700, 400), terminal.click(window, 400, 293 + below)), lambda: f"picker {kind}" in Service.found, kind)
        type_while_asked(terminal, "100")
        terminal.click(window, 350, 359 + below)
        question = terminal.window("交易确认")
        run("xdotool", "windowmove", "--sync", question, 550, 200)
        time.sleep(0.6)
        width, height = size(question)
        terminal.point(question, width - 140, height - 24)
        run("xdotool", *2 * ("mousedown", 1, "sleep", 0.25, "mouseup", 1, "sleep", 0.1))        # "no", and once more into the page behind it
        time.sleep(0.6)
        terminal.type("200")
        terminal.click(window, 350, 359 + below)
        answer(terminal, "交易确认")
        terminal.window("委托结果")
        assert [int(order["quantity"]) for order in broker.orders()] == [200], broker.orders()
        assert not [text for text in Service.found if text.startswith("key")], Service.found

        assert terminal.stop() == 0
        read_code = terminal.picture_code
        terminal.picture_code = lambda login: time.sleep(4) or read_code(login)         # a browser program would be ready by then
        for enter, known in (terminal.sign_in, ("known: user=anna", "kept: anna")), (terminal.enter, ("known: ", "kept: undefined")):        # the same one, then a visitor
            window = enter()
            Service.found.clear()
            terminal.click(window, *FEEDBACK)
            for text in known:
                told(text)
            assert terminal.stop() == 0
finally:
    broker.process.kill()
    broker.process.wait()
