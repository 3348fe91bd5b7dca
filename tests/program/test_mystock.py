"""The user's own stocks over several days: a group of his own, filled in three ways, sorted and renamed; a visitor and another
user see nothing of it; the next morning it is there as he left it. A group that a slow service has not confirmed outlives a kill."""
import json, signal, time
from terminal import Terminal, run, wait_for

TRADE_AWAY = (1585, 87)                 # the trading page gives way to the lists above it
NEW_GROUP = (1264, 84)
OWN_TAB, OTHER_TAB = (204, 84), (335, 84)            # "自选股", and the group that is made here
PLUS = (650, 354)                       # of an empty list
ROW = 136                               # the first one; 25 to the next


def groups(terminal, user="10001"):
    """As the service keeps them: name and codes."""
    for file in (terminal.folder / "system/mdlink").rglob("*.json"):
        if user in str(file) and '"groups"' in (text := file.read_text()):
            return {group["name"]: group["codes"] for group in json.loads(text)["groups"]}
    return {}


def make_group(terminal, window, group):
    name = open_dialog(terminal, lambda: terminal.click(window, *NEW_GROUP), "新建分组")
    terminal.key("ctrl+a")
    terminal.type(group)
    terminal.key("Return")
    wait_for(lambda: name not in terminal.windows(), "the group is made")
    terminal.picture("mystock-settings")
    close(terminal, terminal.window("自定义板块设置"))


def open_dialog(terminal, act, title):
    def there():
        act()
        time.sleep(0.5)
        return any(title in name for name in terminal.windows().values())
    wait_for(there, title, 30)
    return terminal.window(title)


def close(terminal, dialog):
    terminal.key("Escape")
    wait_for(lambda: dialog not in terminal.windows(), "the dialog closes")


with Terminal() as terminal:
    window = terminal.sign_in()
    terminal.click(window, *TRADE_AWAY)
    wait_for(lambda: len(terminal.colours(205, ROW - 8, 70, 16)) > 8, "the first group")
    terminal.picture("mystock-first")

    make_group(terminal, window, "yinhang")
    wait_for(lambda: "yinhang" in groups(terminal), "the service knows the group")

    # searched for
    add = open_dialog(terminal, lambda: terminal.click(window, *PLUS), "添加股票")
    terminal.type("6000")
    terminal.key(*["Return", "Down"] * 10)
    terminal.picture("mystock-add")
    close(terminal, add)
    wait_for(lambda: len(groups(terminal)["yinhang"]) == 10, "ten stocks that were searched for")

    # out of a ranking
    terminal.type("60")
    terminal.key("Return")
    terminal.wait_for_log(r"page increase_ranks\.json")
    wait_for(lambda: len(terminal.colours(205, 105, 70, 20)) > 8, "the ranking")
    terminal.click(window, 130, 115)
    run("xdotool", "keydown", "shift")
    terminal.click(window, 130, 115 + 15 * 25)
    run("xdotool", "keyup", "shift")
    def added():
        names = (140, 115 + 6 * 25, 60, 60)                     # they don't change by themselves: the menu covers them
        terminal.point(window, 130, 115 + 5 * 25)
        time.sleep(0.3)
        before = terminal.pixels(*names)
        terminal.click(window, 130, 115 + 5 * 25, button=3)
        wait_for(lambda: terminal.pixels(*names) != before, "the menu of the chosen rows")
        time.sleep(0.5)                                         # the entry under the mouse lights up: keys go on from there
        terminal.key("Down", "Right", "Down", "Down", "Return")
        time.sleep(0.5)
        return len(groups(terminal)["yinhang"]) >= 20
    wait_for(added, "stocks of a ranking")

    # many at once out of another group
    before = len(terminal.log())
    def home():                                                 # a click beside an open menu only closes that
        terminal.click(window, 67, 48)
        time.sleep(1)
        return "page mystock.json" in terminal.log()[before:]
    wait_for(home, "the first page")
    terminal.click(window, *OWN_TAB)
    time.sleep(0.5)
    def batch():
        terminal.click(window, 400, ROW, button=3)
        time.sleep(0.5)
        terminal.key("Up", "Up", "Return")
    dialog = open_dialog(terminal, batch, "代码批量操作")
    terminal.click(dialog, 300, 286)                            # all of them
    terminal.picture("mystock-batch")
    terminal.click(dialog, 300, 116)                            # into a group
    chooser = terminal.window("选择板块")
    terminal.click(chooser, 50, 82)
    terminal.picture("mystock-chooser")
    terminal.click(chooser, 300, 325)
    wait_for(lambda: {"SH600000", "SZ000001", "SZ300001", "SH688001"} <= set(groups(terminal)["yinhang"]), "the stocks of the other group")
    mine = groups(terminal)["yinhang"]

    # sorted, which changes nothing but the sight of it; renamed
    terminal.click(window, *OTHER_TAB)
    wait_for(lambda: len(terminal.colours(205, ROW + 8 * 25, 70, 16)) > 8, "the new group")
    terminal.click(window, 318, 111)
    time.sleep(1)
    terminal.picture("mystock-sorted")
    def rename():
        terminal.click(window, *OTHER_TAB, button=3)
        time.sleep(0.5)
        terminal.key("Down", "Down", "Return")
    name = open_dialog(terminal, rename, "板块改名")
    terminal.key("ctrl+a")
    terminal.type("bank")
    terminal.key("Return")
    wait_for(lambda: groups(terminal).get("bank") == mine, "another name, the same stocks in their order")
    assert terminal.stop() == 0

    # a visitor sees none of it, and is asked to sign in
    window = terminal.enter()
    time.sleep(0.5)
    terminal.picture("mystock-visitor")
    terminal.click(window, 650, 536)
    terminal.window("交易系统$")
    assert terminal.stop() == 0

    terminal.log_in("80010002", "654321")
    terminal.window(r"交易系统\(v")
    wait_for(lambda: "默认" in groups(terminal, "10002"), "the other user's groups")
    assert list(groups(terminal, "10002")) == ["默认"]
    assert terminal.stop() == 0

    before = len(terminal.log())
    terminal.log_in()
    terminal.wait_for_log(r'get my stock data:.*"bank"', after=before)
    assert groups(terminal)["bank"] == mine
    assert terminal.stop() == 0

    settings = terminal.folder / "system/mdlink.ini"
    usual = settings.read_text()
    settings.write_text(usual.replace("[services]", "[services]\nlate=zxg::getAll 60000"))
    window = terminal.sign_in()
    terminal.click(window, *TRADE_AWAY)
    make_group(terminal, window, "slow")
    add = open_dialog(terminal, lambda: terminal.click(window, *PLUS), "添加股票")
    terminal.type("600000")
    terminal.key("Return")
    kept = terminal.folder / "UserCustom/80010001/myStocks.json"
    wait_for(lambda: '"codes": "SH600000"' in kept.read_text(), "the stock in the new group")
    assert "slow" not in groups(terminal)
    terminal.stop(signal.SIGKILL)
    settings.write_text(usual)
    terminal.log_in()
    wait_for(lambda: groups(terminal).get("slow") == ["SH600000"], "the service knows the group and its stock")
    assert groups(terminal)["bank"] == mine
    assert terminal.stop() == 0
