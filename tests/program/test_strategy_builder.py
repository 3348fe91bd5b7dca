"""A strategy clicked together from six kinds of conditions, with rules: its stocks are those that the market's data give. Saved,
copied and saved again it is the same; deleted, it stays away after a restart."""
import json, os, subprocess, time
from terminal import Terminal, repeat, wait_for

MOMENT, STOCKS = "2024-01-08 16:00:00", 3000            # most shares rose; nothing moves after the close
CONFIRM, CONFIRM_SECTORS = (358, 486), (622, 676)
ACCENT = (0x3b, 0x7e, 0xee)
TABS = {"股票筛选": (40, 84), "买入规则": (120, 84), "卖出规则": (200, 84), "策略回测": (282, 84)}


def expected():
    """The same conditions, reckoned here from bars, figures and sectors."""
    mean = lambda prices, days: round(sum(prices[-days:]) / days, 6)     # equal ones are equal
    for line in subprocess.run([os.environ["FACTS"], MOMENT, str(STOCKS)], capture_output=True, text=True, check=True).stdout.splitlines():
        share = json.loads(line)
        closes, last = share["closes"], share["closes"][-1]
        if len(closes) < 60 or not share["eps"]:
            continue
        low, high, pe = min(closes[-60:]), max(closes[-60:]), last / share["eps"]
        if {"储能", "创新药", "光伏", "机器人", "军工"} & set(share["concepts"]) and last > closes[-2] \
                and 10 <= (last - low) / (high - low) * 100 <= 80 and (0 <= pe < 20 or 20 <= pe <= 60) \
                and mean(closes, 5) > mean(closes, 10) > mean(closes, 20) and 0.5e8 <= share["amount"] <= 200e8:
            yield share["code"]


def kept(terminal, key):
    """What the service keeps for the user under that key."""
    for file in (terminal.folder / "system/mdlink").rglob("*10001*.json"):
        if key in (content := json.loads(file.read_text())):
            return content[key]
    return []


with Terminal(clock=MOMENT, stocks=STOCKS) as terminal:
    window = terminal.sign_in()

    def show(tab):
        terminal.click(window, *TABS[tab])
        time.sleep(0.5)

    def press(place):
        """An entry of a catalogue that has nothing to ask: it lights up, also without the mouse over it."""
        def lit():
            terminal.point(window, 800, 900)
            time.sleep(0.1)
            return ACCENT in terminal.colours(place[0] - 15, place[1] - 22, 30, 44)
        repeat(lambda: terminal.click(window, *place), lit, f"the entry at {place} is chosen")

    def choose(place, title, *steps, confirm=CONFIRM):
        """Opens an entry of a catalogue, clicks and types in its dialog, and confirms."""
        repeat(lambda: terminal.click(window, *place), lambda: any(title in name for name in terminal.windows().values()), title)
        dialog = terminal.window(title)
        time.sleep(0.3)
        for step in steps:
            terminal.type(step) if isinstance(step, str) else terminal.click(dialog, *step)
            time.sleep(0.1)
        repeat(lambda: terminal.click(dialog, *confirm), lambda: dialog not in terminal.windows(), f"{title} closes")

    terminal.click(window, 200, 18)
    time.sleep(0.5)
    repeat(lambda: terminal.click(window, 148, 50), lambda: "page createStrategy.json" in terminal.log(), "the builder")
    wait_for(lambda: len(terminal.colours(15, 185, 150, 20)) > 8, "the catalogue")
    choose((133, 194), "概念板块", (95, 112), (235, 112), (95, 188), (95, 226), (235, 226), (103, 678), confirm=CONFIRM_SECTORS)
    choose((47, 269), "今日涨幅", (35, 60))
    choose((443, 269), "股价位置", (94, 116), (145, 201), "10", (258, 201), "80")
    choose((196, 419), "市盈率", (35, 98), (150, 142), "20", (255, 142), "60")
    choose((169, 344), "成交额", (150, 100), "0.5", (255, 100), "200")
    press((529, 269))                                           # 均线多头
    terminal.click(window, 850, 511)
    wait_for(lambda: len(terminal.colours(330, 684, 60, 16)) > 8, "stocks")
    terminal.picture("builder-stocks")
    mine = lambda: {code for group in kept(terminal, "groups") if group["name"] == "默认" for code in group["codes"]}
    stocks = set(expected())
    assert len(stocks) > 5
    before = {"SH600000", "SZ000001", "SZ300001", "SH688001"}
    def add():                                                  # all of them into the user's own
        if ACCENT not in terminal.colours(310, 658, 16, 16):
            terminal.click(window, 316, 666)
            time.sleep(0.3)
        terminal.click(window, 440, 628)
    repeat(add, lambda: mine() > before, "the stocks among the user's own")
    assert mine() - before == stocks, f"{sorted(mine())}, not {sorted(stocks)}"

    show("买入规则")
    press((34, 194))                                            # 涨幅
    show("卖出规则")
    choose((137, 302), "跌破均线", (50, 60))
    press((230, 302))                                           # 创20日新低

    # a second start ends nobody who would lose that
    first, second = terminal.process, terminal.start()
    terminal.window("提示")
    terminal.key("Return")
    terminal.process = first
    terminal.window("退出程序")
    terminal.picture("builder-second-start")
    terminal.key("Return")
    assert second.wait(20) == 0 and first.poll() is None

    def save(name):
        show("策略回测")
        repeat(lambda: terminal.click(window, 1160, 170), lambda: "保存策略" in terminal.windows().values(), "the dialog for the name")
        terminal.click(terminal.window("保存策略"), 180, 70)
        terminal.type(name)
        terminal.key("Return")
        wait_for(lambda: name in names(), f"{name} is saved")
        time.sleep(1)
        terminal.picture("builder-" + name)

    strategies = lambda: {strategy["name"]: strategy for strategy in kept(terminal, "strategies")}
    names = lambda: list(strategies())
    shipped = names()
    save("first")

    # copied and saved again without another look at it
    repeat(lambda: terminal.click(window, 400, 168, times=2), lambda: "page my_strategy_detail.json" in terminal.log(), "its own page")
    opened = lambda: terminal.log().count("page createStrategy.json")
    before = opened()
    time.sleep(1)
    repeat(lambda: terminal.click(window, 1525, 105), lambda: opened() > before, "the builder again")
    time.sleep(1)
    terminal.picture("builder-again")
    save("second")

    def documents(name):
        conditions, rules, shown = (json.loads(strategies()[name][key]) for key in ("tiaoJianTree", "huiCeTree", "tiaoJianSelectTree"))
        for parameter in conditions["selfParams"]:
            if parameter["abbrs"] == "writeTime":
                parameter["value"] = 0
        return conditions, rules, shown
    assert documents("first") == documents("second")
    assert len(documents("first")[0]["params"]) == 6 and documents("first")[1]["signalsSalesItem"] == "ma10,low20"

    # deleted
    question = lambda: [i for i, name in terminal.windows().items() if i != window and name]
    repeat(lambda: terminal.click(window, 1435, 168), question, "the question before it is deleted")
    terminal.picture("builder-delete")
    terminal.key("Return")
    wait_for(lambda: len(names()) == len(shipped) + 1, "one of them is gone")
    left = names()
    assert terminal.stop() == 0

    terminal.sign_in()
    assert names() == left and ("first" in left) != ("second" in left)
    assert terminal.stop() == 0
