"""Whatever the terminal has confirmed is there again, though it is killed the moment after: an order, a cancel, a stopped trade, a
group, a column, a drawn line, a formula, a message setting. What cannot be kept he is told at the start."""
import json, os, signal, time
from broker import MENU, answer, order
from terminal import Terminal, repeat, run, wait_for

LIST = (1585, 87)                           # the list takes the trading pages' place
TRADES, RUN, ROW = (313, 14), 1378, 209     # "策略交易"; the button and the row of the first trade


def read(terminal, name):
    """A file of the services or of the user."""
    for file in (terminal.folder / "system/mdlink/services" / name, terminal.folder / "UserCustom/80010001" / name):
        if file.exists():
            return json.loads(file.read_text())
    return {}


def orders(terminal):
    return read(terminal, "account/80010001.json").get("orders", [])


def place_order(terminal, window):
    order(terminal, window, "buy", "600000", 300)
    terminal.window("委托结果")             # "委托已提交"


def cancel(terminal, window):
    terminal.click(window, 70, MENU["cancel"])
    open_order = lambda: len(terminal.colours(240, 185, 60, 16)) > 3
    wait_for(open_order, "the open order")
    terminal.click(window, 1485, 125)                           # all: what was ordered before may be open still
    terminal.click(window, 1413, 125)
    answer(terminal, "提示")
    wait_for(lambda: not open_order(), "it is gone")


def stop_trade(terminal, window):
    repeat(lambda: terminal.click(window, *TRADES), lambda: "page trade_strategy.json" in terminal.log(), "the page")
    wait_for(lambda: len(terminal.colours(130, ROW - 8, 90, 16)) > 8, "the first trade")
    question = lambda: [one for one, name in terminal.windows().items() if name == "停止提示"]
    asked = repeat(lambda: terminal.click(window, RUN, ROW), question, "the question")[0]
    repeat(lambda: terminal.click(asked, 250, 165), lambda: not question(), "yes")
    wait_for(lambda: (153, 153, 153) in terminal.colours(360, ROW - 8, 20, 16), "stopped")


def make_group(terminal, window):
    terminal.click(window, *LIST)
    name = lambda: [one for one, title in terminal.windows().items() if "新建分组" in title]
    dialog = repeat(lambda: terminal.click(window, 1264, 84), name, "the question for a name")[0]
    terminal.key("ctrl+a")
    terminal.type("mine")
    repeat(lambda: terminal.key("Return"), lambda: dialog not in terminal.windows(), "the group is made")


def drag(terminal, window, start, end):
    terminal.point(window, *start)
    run("xdotool", "mousedown", 1)
    for part in range(1, 14):
        terminal.point(window, *(a + (b - a) * part // 13 for a, b in zip(start, end)))
        time.sleep(0.03)
    run("xdotool", "mouseup", 1)


def move_column(terminal, window):
    terminal.click(window, *LIST)
    wait_for(lambda: len(terminal.colours(205, 128, 70, 16)) > 8, "the list")
    caption = terminal.pixels(650, 102, 60, 18)
    drag(terminal, window, (770, 111), (575, 111))
    wait_for(lambda: terminal.pixels(650, 102, 60, 18) != caption, "the column stands elsewhere")


def draw_line(terminal, window):
    terminal.open_chart()
    repeat(lambda: terminal.click(window, 1142, 85), lambda: len(terminal.colours(40, 178, 580, 22)) > 20, "the toolbar")
    terminal.click(window, 50, 189)
    time.sleep(0.3)
    drag(terminal, window, (300, 250), (600, 300))
    wait_for(lambda: read(terminal, "DrawLine/SH600000.json"), "the button is up")     # the line is in sight before

def change_formula(terminal, window):
    def opened():
        terminal.click(window, 1450, 14)
        time.sleep(0.3)
        terminal.key("Down", "Down", "Return")
    manager = repeat(opened, lambda: [one for one, name in terminal.windows().items() if name == "公式管理"], "the manager")[0]
    terminal.click(manager, 630, 68)
    terminal.type("MACD")
    terminal.key("Return")
    terminal.click(manager, 650, 655)
    editor = terminal.window("公式编辑器")
    terminal.click(editor, 500, 300)
    terminal.key("ctrl+End")
    terminal.type("Z:C;")
    repeat(lambda: terminal.click(editor, 660, 655), lambda: editor not in terminal.windows(), "the editor closes")


def set_messages(terminal, window):
    terminal.click(window, 1392, 14)
    terminal.click(terminal.window("消息中心"), 735, 14)
    terminal.click(terminal.window("消息设置"), 192, 91)       # the first kind is not wanted


CHANGES = [
    (place_order, lambda t: any(int(one["quantity"]) == 300 for one in orders(t))),
    (cancel, lambda t: not any(one["status"] == "2" for one in orders(t))),
    (stop_trade, lambda t: read(t, "user/10001.json")["trades"][0]["yxzt"] == 0),
    (make_group, lambda t: "mine" in [group["name"] for group in read(t, "user/10001.json")["groups"]]),
    (move_column, lambda t: "quote_title" in read(t, "customArchive.json")),
    (draw_line, lambda t: len(read(t, "DrawLine/SH600000.json").get("qn_lines", [])) == 1),
    (change_formula, lambda t: (t.folder / "Formula/customFormula.dat").exists()),
    (set_messages, lambda t: not all(option[2] for option in read(t, "user/10001.json")["options"])),
]


def outlive_the_program(changes):
    with Terminal() as terminal:
        for change, is_kept in changes:
            window = terminal.sign_in()
            assert not is_kept(terminal), change.__name__
            change(terminal, window)
            terminal.picture("kept-" + change.__name__)
            terminal.stop(signal.SIGKILL)
        terminal.sign_in()
        assert (terminal.folder / "system/mdlink/services").stat().st_mode & 0o77 == 0, "others can look into it"
        for change, is_kept in changes:
            wait_for(lambda: is_kept(terminal), change.__name__ + " outlives the end of the program")
        assert terminal.stop() == 0


outlive_the_program(CHANGES)
os.environ["LD_PRELOAD"] = os.environ["NO_LOCKS"]
outlive_the_program([one for one in CHANGES if one[0] in (place_order, make_group)])
with Terminal() as terminal:                # a damaged file is put aside there, too
    services = terminal.folder / "system/mdlink/services"
    services.mkdir(parents=True)
    (services / "users.json").write_text("{")
    terminal.log_in()
    assert (services / "users.json.damaged").read_text() == "{"
    assert terminal.stop() == 0
del os.environ["LD_PRELOAD"]

with Terminal() as terminal:
    (terminal.folder / "system/mdlink").mkdir()
    (terminal.folder / "system/mdlink/services").write_text("in the way")
    terminal.enter(told=1)
    assert terminal.stop() == 0
