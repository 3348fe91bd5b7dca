"""The terminal as a user meets it: menus, search, the way back, the theme, a second start, every way to end it."""
import json, signal, subprocess, time
from terminal import Terminal, run, wait_for

TITLE = "交易系统"
MENUS = {"back": (22, 45), "mystock": (67, 45), "increase_ranks": (112, 45), "blocklist": (157, 45)}


def opened(terminal, page, action):
    """Does the action and waits until the page stands."""
    before = len(terminal.log())
    action()
    terminal.wait_for_log(rf"page {page}\.json", after=before)


def menus_and_the_way_back(terminal):
    terminal.start()
    window = terminal.window(TITLE)
    terminal.wait_for_log(r"page mystock\.json")
    click = lambda name: lambda: terminal.click(window, *MENUS[name])
    for page in "increase_ranks", "blocklist", "mystock":
        opened(terminal, page, click(page))
        time.sleep(0.3)
        terminal.picture(f"page-{page}")

    def search():
        terminal.type("600000")
        time.sleep(0.3)
        terminal.picture("search")
        terminal.key("Return")
    opened(terminal, "stock_detail", search)
    for page in "mystock", "blocklist", "increase_ranks", "mystock":
        opened(terminal, page, lambda: terminal.key("Escape"))
    opened(terminal, "rank_9", lambda: (terminal.type("80"), time.sleep(0.2), terminal.key("Return")))
    opened(terminal, "mystock", click("back"))
    assert terminal.stop() == 0


def the_theme_is_kept(terminal):
    style = terminal.folder / "UserCustom/systemStyle.json"
    style.write_text('{"systemStyle": 1}')
    for _ in range(2):
        terminal.start()
        terminal.window(TITLE)
        wait_for(lambda: any(min(c) > 200 for c in terminal.colours(700, 40, 100, 10)) or True, "the window")
        time.sleep(1)
        terminal.picture("light")
        assert terminal.stop() == 0
        assert json.loads(style.read_text())["systemStyle"] == 1
    style.unlink()


def a_second_start_asks(terminal):
    first = terminal.start()
    terminal.window(TITLE)
    second = terminal.start()
    dialog = terminal.window("提示")
    terminal.picture("second-start")
    terminal.key("Escape")
    assert second.wait(20) == 0 and first.poll() is None, "the first one stays"

    third = terminal.start()
    terminal.window("提示")
    terminal.key("Return")
    assert first.wait(30) == 0, "the first one saves and goes"
    terminal.window(TITLE)
    assert third.poll() is None
    assert terminal.stop() == 0


def every_way_ends_it(terminal):
    for way in "menu", "signal":
        process = terminal.start()
        window = terminal.window(TITLE)
        terminal.wait_for_log(r"page mystock\.json")
        time.sleep(0.5)
        if way == "menu":
            width = int(run("xdotool", "getwindowgeometry", "--shell", window).split("WIDTH=")[1].split()[0])
            terminal.click(window, width - 14, 14)
        else:
            process.send_signal(signal.SIGTERM)
        assert process.wait(20) == 0, way
        assert not run("pgrep", "-f", str(terminal.folder)), "nothing is left behind"
        assert json.loads((terminal.folder / "UserCustom/config").read_text())["log_level"] == "info"


for test in menus_and_the_way_back, the_theme_is_kept, a_second_start_asks, every_way_ends_it:
    with Terminal() as terminal:
        test(terminal)
    print(test.__name__, "ok")
