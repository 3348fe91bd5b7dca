"""Rankings as a user goes through them: opened by a function key, sorted, scrolled, left for a stock, come back to. Then
the stock among those looked at, and the whole market in a file."""
import re, time
from terminal import Terminal, run, wait_for

BLUE = (0, 120, 255)                    # the caption of the column that sorts
HEADER, TABS = 87, 24                   # the first page has tabs above its list
PRICE, CHANGE, VOLUME = (200, 78), (282, 60), (422, 76)      # x and width under the captions of a ranking


def sorts(terminal, column, header=HEADER):
    return BLUE in terminal.colours(column[0], header - 10, column[1], 20)


def rows_are_filled(terminal, y):
    """Prices stand in the row: red, green or grey text."""
    return len(terminal.colours(205, y, 70, 20)) > 8


def export(terminal, window, path):
    before = set(terminal.windows())

    def chosen():                                               # a click in the menu's first moment only marks or closes it
        if not set(terminal.windows()) - before:
            terminal.click(window, 400, 135, button=3)
            time.sleep(0.5)
        terminal.click(window, 460, 245)                        # "导出股票数据"
        time.sleep(0.5)
        return any("导出" in title for title in terminal.windows().values())

    wait_for(chosen, "the export", 60)
    dialog = terminal.window("导出")
    left, top = map(int, re.search(r"X=(\d+)\nY=(\d+)", run("xdotool", "getwindowgeometry", "--shell", dialog)).groups())
    terminal.click(dialog, 179, 92)
    terminal.key("ctrl+a")
    terminal.type(str(path))
    def next_step():
        time.sleep(0.5)                                         # a doubled Return is for the step that it began with
        terminal.key("Return")
    next_step()
    wait_for(lambda: any(b > r + 80 for r, g, b in terminal.colours(left + 200, top + 420, 20, 10)), "a way back: the columns")
    next_step()
    file = path.with_suffix(".csv")
    wait_for(file.exists, "the file")
    next_step()
    wait_for(lambda: dialog not in terminal.windows(), "the dialog closes")
    return file.read_bytes().decode("gbk").splitlines()


with Terminal(stocks=5200) as terminal:
    window = terminal.sign_in()
    terminal.click(window, 1585, 87)                            # the trading page gives way to the list above it
    wait_for(lambda: rows_are_filled(terminal, HEADER + 2 * TABS - 8), "the user's own list")

    before = set(terminal.windows())
    def explained():
        terminal.point(window, 25, HEADER + TABS)
        terminal.point(window, 26, HEADER + TABS)
        time.sleep(1.5)
        return set(terminal.windows()) - before
    wait_for(explained, "what the button in the corner is for")

    terminal.type("60")
    terminal.key("Return")
    terminal.wait_for_log(r"page increase_ranks\.json")
    wait_for(lambda: sorts(terminal, CHANGE), "the ranking")
    terminal.key("Right", "Right", "Right")
    wait_for(lambda: not sorts(terminal, CHANGE), "the columns move")
    terminal.key("Left", "Left", "Left")
    wait_for(lambda: sorts(terminal, CHANGE), "and back")
    for column in (PRICE, CHANGE, VOLUME):
        terminal.click(window, column[0] + 30, HEADER)
        wait_for(lambda: sorts(terminal, column), f"sorted at {column}")
        wait_for(lambda: rows_are_filled(terminal, 105), "rows after sorting")
    terminal.picture("ranking")

    for button, name in ((5, "end"), (4, "top")):
        terminal.click(window, 400, 400, button=button, times=60)
        wait_for(lambda: rows_are_filled(terminal, 405), f"rows on the way to the {name}")
    terminal.picture("ranking-scrolled")

    terminal.type("600000")
    terminal.key("Return")
    terminal.wait_for_log(r"page stock_detail\.json")
    wait_for(lambda: terminal.has_line((101, 173, 255), 90, 130, 510, 330), "the line of its price")
    terminal.click(window, 22, 48)
    wait_for(lambda: sorts(terminal, VOLUME), "the ranking as it was left")
    wait_for(lambda: rows_are_filled(terminal, 105), "its rows")

    terminal.click(window, 67, 48)
    wait_for(lambda: rows_are_filled(terminal, HEADER + 2 * TABS - 8), "the first list again")
    lines = export(terminal, window, terminal.folder / "market")
    assert lines[0] == "代码,名称," and len(lines) == 5, lines
    terminal.click(window, 40, 84)
    wait_for(lambda: len(terminal.colours(60, HEADER + 2 * TABS + 15, 400, 20)) > 8, "the stock that was looked at")
    terminal.picture("recently-browsed")
    assert terminal.stop() == 0
