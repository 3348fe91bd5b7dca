"""A broker of its own, and the questions that the terminal asks about its orders."""
import json, os, pathlib, re, subprocess, tempfile, time
from terminal import repeat, run, wait_for

MENU = {"buy": 121, "sell": 146, "cancel": 170, "positions": 238, "orders": 262, "matches": 286, "past": 310, "transfer": 402, "log": 426}


class Broker:
    def __init__(self):
        self.folder = tempfile.TemporaryDirectory()
        self.process = subprocess.Popen([os.environ["BROKER"], self.folder.name], stdin=subprocess.PIPE, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        self.port = int(self.process.stdout.readline())

    def fault(self, line):
        print(line, file=self.process.stdin, flush=True)
        return self.process.stdout.readline()

    def book(self):
        for file in pathlib.Path(self.folder.name).rglob("80010001.json"):
            try:
                return json.loads(file.read_text())
            except ValueError:
                pass
        return {}

    def orders(self):
        return self.book().get("orders") or []


def answer(terminal, title):
    """Return in the dialog of that title, once it has the keys."""
    dialog = terminal.window(title)
    wait_for(lambda: run("xdotool", "getactivewindow").strip() == dialog, f"{title} has the keys")
    time.sleep(0.6)                                             # a Return right after it came says nothing
    repeat(lambda: terminal.key("Return"), lambda: dialog not in terminal.windows(), f"{title} goes")


def size(window):
    return [int(n) for n in re.search(r"Geometry: (\d+)x(\d+)", run("xdotool", "getwindowgeometry", window)).groups()]


def press(terminal, title):
    """Clicks the button at the lower right of that dialog."""
    dialog = terminal.window(title)
    width, height = size(dialog)
    time.sleep(0.6)                                             # a click right after it came says nothing
    repeat(lambda: terminal.click(dialog, width - 40, height - 24), lambda: dialog not in terminal.windows(), f"{title} goes")


def choose_stock(terminal, window, page, code, below=0):
    """In the order form; `below`: the trading terminal is small and stands that much lower."""
    def choose():
        terminal.click(window, 70, MENU[page] + below)
        time.sleep(0.5)
        terminal.click(window, 400, 125 + below)
        terminal.key("ctrl+a")
        terminal.type(code)
        time.sleep(0.3)
        terminal.key("Return")
    repeat(choose, lambda: all(len(terminal.colours(x, y + below, *size)) > 3 for x, y, *size in ((350, 195, 90, 28), (575, 265, 60, 20))),
           "the stock's prices")


def order(terminal, window, page, code, quantity):
    choose_stock(terminal, window, page, code)
    terminal.click(window, 400, 293)
    terminal.type(str(quantity))
    time.sleep(0.2)
    terminal.click(window, 350, 359)
    terminal.picture(f"trade-{page}")
    answer(terminal, "交易确认")
