"""An investor's minute with the K-line chart: a stock by its code, periods and zoom by key, indicators, a parameter, the index
over the stock, a combination. The next day everything is there again, and is taken away."""
import json, time
from terminal import Terminal, repeat, run, wait_for

OVERLAY, PARAMETERS = (1185, 85), (1103, 85)        # buttons over the chart
PANE = (40, 640, 300, 120)                          # left part of the first indicator: no new price changes it
LEGEND = (130, 100, 700, 18)


def settings(terminal):
    try:
        return json.loads((terminal.folder / "UserCustom/customArchive.json").read_text())["kline"]
    except (OSError, KeyError, ValueError):
        return {}


def wait_for_setting(terminal, key, value):
    wait_for(lambda: settings(terminal).get(key) == value, f"{key} {value}, kept without an end of the program")


def open_chart(terminal):
    window = terminal.enter()
    terminal.open_chart()
    return window


def press_until_still(terminal, *keys):
    """Presses until the chart no longer changes; whether it did at all."""
    before, moved = terminal.pixels(*PANE), False
    for _ in range(60):
        run("xdotool", "key", "--delay", 8, *keys)
        time.sleep(0.4)
        after = terminal.pixels(*PANE)
        if after == before:
            return moved
        before, moved = after, True
    raise AssertionError(f"no end with {keys[0]}")


with Terminal() as terminal:
    window = open_chart(terminal)
    terminal.key("F8")
    wait_for_setting(terminal, "Period", 6)

    # To both ends of the history.
    assert press_until_still(terminal, "Down"), "Down shows more bars"
    terminal.key("Up")
    time.sleep(0.5)
    newest = terminal.pixels(*PANE)
    assert press_until_still(terminal, *["shift+Left"] * 40), "Shift+Left shows older bars"
    assert terminal.pixels(*PANE) != newest
    assert press_until_still(terminal, *["shift+Right"] * 40), "Shift+Right goes back"
    terminal.picture("kchart-weeks")

    # Indicators: more of them by key, one by its name, one parameter.
    terminal.key("alt+4")
    wait_for_setting(terminal, "SubChart", ["VOL", "MACD", "DMA"])
    terminal.type("boll")
    time.sleep(0.3)
    terminal.key("Return")
    wait_for_setting(terminal, "MainChart", ["BOLL"])
    before = terminal.pixels(*LEGEND)
    terminal.click(window, *PARAMETERS)
    dialog = terminal.window("指标参数设置")
    def changed():
        terminal.click(dialog, 125, 101, times=2)
        terminal.key("ctrl+a")
        terminal.type("33")
        time.sleep(0.3)
        return terminal.pixels(*LEGEND) != before
    wait_for(changed, "the changed parameter in the legend")
    terminal.click(dialog, 346, 457)
    wait_for((terminal.folder / "Formula/customParamter.dat").exists, "the file of parameters")

    # The index over the stock, then the indicators as a combination of the user's own.
    def chosen():
        terminal.click(window, *OVERLAY)
        time.sleep(0.5)
        terminal.key("Down", "Return")
        time.sleep(0.5)
        return "选择股票" in terminal.windows().values()
    wait_for(chosen, "the choice of a stock")
    dialog = terminal.window("选择股票")
    terminal.type("szzs")
    time.sleep(0.5)
    terminal.key("Return")
    wait_for(lambda: dialog not in terminal.windows(), "the index is chosen")
    wait_for(lambda: (255, 140, 26) in terminal.colours(40, 130, 1200, 300), "its K-lines in their own colour")
    terminal.picture("kchart-overlay")
    terminal.key("ctrl+s")
    combinations = terminal.folder / "UserCustom/KFormulaCombin.dat"
    wait_for(combinations.exists, "the combination")
    assert terminal.stop() == 0

    # The next day. What the chart writes now is what it shows.
    window = open_chart(terminal)
    terminal.key("ctrl+b")
    wait_for_setting(terminal, "recoverRight", 2)
    kept = settings(terminal)
    assert (kept["Period"], kept["MainChart"], kept["SubChart"]) == (6, ["BOLL"], ["VOL", "MACD", "DMA"]), kept
    terminal.key("alt+1")
    wait_for_setting(terminal, "SubChart", [])
    terminal.click(window, 1265, 966)                           # "自定义": the combination is its first item
    time.sleep(0.5)
    terminal.key("Down", "Return")
    wait_for_setting(terminal, "SubChart", ["VOL", "MACD", "DMA"])
    terminal.picture("kchart-again")

    # Another combination. A double-click deletes one of the two.
    names = lambda: [one["name"] for one in json.loads(combinations.read_text())["data"]]
    terminal.key("alt+2")
    wait_for_setting(terminal, "SubChart", ["VOL"])
    terminal.key("ctrl+s")
    wait_for(lambda: len(names()) == 2, "both combinations")
    opened = lambda: [one for one, title in terminal.windows().items() if title == "管理指标"]
    def open_manager():
        terminal.click(window, 1265, 966)
        time.sleep(0.5)
        terminal.key("Up", "Return")
    manager = repeat(open_manager, opened, "their manager")[0]
    repeat(lambda: terminal.click(manager, 600, 423, times=2), lambda: len(names()) < 2, "one is deleted")
    repeat(lambda: terminal.key("Escape"), lambda: not opened(), "the manager closes")
    assert len(names()) == 1, names()
    assert terminal.stop() == 0
