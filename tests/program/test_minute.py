"""The minute chart of a stock as its user has it: through its days and back, with the call auction, an index laid over it,
another indicator below, the next stock and the way back."""
import tempfile, time
from terminal import Terminal, read_png, repeat, run, wait_for

BLUE, MAGENTA, WHITE = (59, 126, 238), (255, 0, 255), (255, 255, 255)
NAME, PRICES, AUCTION, TIMES = (36, 98, 60, 22), (82, 125, 1160, 560), (82, 160, 60, 520), (82, 932, 1100, 20)
TODAY, DAYS = (45, 76, 30, 18), (735, 76, 30, 18)                # tabs of the row above the chart
AUCTION_BUTTON, OVERLAY_BUTTON, FIRST_ITEM = (1175, 84), (1222, 84), 28


def pixels(area):
    with tempfile.TemporaryDirectory() as folder:
        run("scrot", "-o", "-a", ",".join(map(str, area)), f"{folder}/part.png")
        return read_png(f"{folder}/part.png")


def averaged(terminal):
    """A thin line that slopes has its own colour, here yellow, nowhere in full."""
    return any(red > 150 and green > 130 and blue < 40 for red, green, blue in terminal.colours(*PRICES))


def overlaid(terminal):
    """As above, cyan."""
    return any(red < 60 and green > 170 and blue > 170 for red, green, blue in terminal.colours(*PRICES))


def choose(terminal, window, button, menus):
    """Opens a button's menu and takes its first item."""
    wait_for(lambda: terminal.click(window, *button) or time.sleep(0.3) or len(terminal.windows()) > menus, "a menu")
    terminal.click(window, button[0] + 20, button[1] + FIRST_ITEM)


with Terminal() as terminal:
    window = terminal.enter()
    terminal.type("600000")
    terminal.key("Return")
    terminal.wait_for_log(r"page stock_detail\.json")
    wait_for(lambda: BLUE in terminal.colours(*TODAY), "the live day")
    wait_for(lambda: averaged(terminal), "its average price")
    name = pixels(NAME)
    windows = len(terminal.windows())

    terminal.key("Down")
    wait_for(lambda: BLUE in terminal.colours(*DAYS), "two days")
    axis = pixels(TIMES)
    terminal.key("alt+5")
    wait_for(lambda: pixels(TIMES) != axis, "five days")
    terminal.picture("minute-days")
    terminal.click(window, TODAY[0] + 15, 84)
    wait_for(lambda: BLUE in terminal.colours(*TODAY), "one day again")

    assert not terminal.has_line(WHITE, *AUCTION)
    repeat(lambda: choose(terminal, window, AUCTION_BUTTON, windows), lambda: terminal.has_line(WHITE, *AUCTION), "the call auction of the morning")

    repeat(lambda: choose(terminal, window, OVERLAY_BUTTON, windows), lambda: "叠加品种" in terminal.windows().values(), "the choice of an index")
    picker = terminal.window("叠加品种")
    terminal.picture("minute-picker")
    terminal.click(picker, 180, 410)
    terminal.type("000300")
    time.sleep(0.5)
    terminal.key("Return")
    terminal.picture("minute-picked")
    wait_for(lambda: picker not in terminal.windows() or terminal.click(picker, 475, 410), "the index is chosen")
    wait_for(lambda: overlaid(terminal), "its line over the stock's")

    terminal.click(window, 161, 967)
    wait_for(lambda: MAGENTA in terminal.colours(82, 688, 400, 20), "another indicator")
    terminal.picture("minute-full")

    terminal.key("Next")
    wait_for(lambda: pixels(NAME) != name, "the next stock")
    wait_for(lambda: overlaid(terminal), "the index over it")
    terminal.key("Prior")
    wait_for(lambda: pixels(NAME) == name, "the stock before")
    assert terminal.stop() == 0
