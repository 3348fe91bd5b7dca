"""Rankings as a user goes through them: opened by a function key, sorted, scrolled, left for a stock, come back to."""
from terminal import Terminal, wait_for

BLUE = (0, 120, 255)                    # the caption of the column that sorts
HEADER = 87
PRICE, CHANGE, VOLUME = (200, 78), (282, 60), (422, 76)      # x and width under the captions


def sorts(terminal, column):
    return BLUE in terminal.colours(column[0], HEADER - 10, column[1], 20)


def rows_are_filled(terminal, y):
    """Prices stand in the row: red, green or grey text."""
    return len(terminal.colours(205, y, 70, 20)) > 8


with Terminal(stocks=2000) as terminal:
    window = terminal.enter()
    wait_for(lambda: sorts(terminal, CHANGE), "the first list")

    before = set(terminal.windows())
    terminal.point(window, 26, HEADER)
    wait_for(lambda: set(terminal.windows()) - before, "what the button in the corner is for")

    terminal.type("60")
    terminal.key("Return")
    terminal.wait_for_log(r"page increase_ranks\.json")
    for column in (PRICE, VOLUME, CHANGE):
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
    terminal.click(window, 22, 48)
    wait_for(lambda: sorts(terminal, CHANGE), "the ranking again")
    assert terminal.stop() == 0
