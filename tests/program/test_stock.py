"""The page of a stock while the market moves: fifty stocks by Page Down, and back by Page Up; every part of the page shows the same
one. Then its six parts, and the stocks of all kinds."""
import tempfile, time
from terminal import Terminal, read_png, run, wait_for

PARTS = {"minutes": 100, "k-lines": 160, "ticks": 215, "four": 270, "prices": 325, "company": 385}       # y of the tabs at the left
WIDTH = 1600
# What tells a stock and stands still: name and code over the column, the name over the chart, the day's limits.
PLACES = {"title": (WIDTH - 290, 75, 130, 32), "chart": (36, 100, 56, 20), "limits": (WIDTH - 250, 468, 240, 20)}


def look(place):
    with tempfile.TemporaryDirectory() as folder:
        run("scrot", "-o", "-a", ",".join(map(str, PLACES[place])), f"{folder}/part.png")
        return read_png(f"{folder}/part.png")


def memory(terminal):
    with open(f"/proc/{terminal.process.pid}/status") as status:
        return next(int(line.split()[1]) for line in status if line.startswith("VmRSS")) // 1024


def turn(terminal, key, shown):
    """Fifty stocks on; how long until the page shows the last one."""
    start = time.monotonic()
    run("xdotool", "key", "--delay", 30, *[key] * 50)
    wait_for(shown, f"the page after 50 times {key}")
    return time.monotonic() - start


with Terminal() as terminal:
    window = terminal.enter()
    terminal.type("600000")
    terminal.key("Return")
    terminal.wait_for_log(r"page stock_detail\.json")
    time.sleep(1)
    first = wait_for(lambda: (a := {p: look(p) for p in PLACES}) == (time.sleep(0.5), {p: look(p) for p in PLACES})[1] and a, "a page that stands")

    used = []
    for _ in range(2):
        down = turn(terminal, "Next", lambda: all(look(p) != first[p] for p in PLACES))
        up = turn(terminal, "Prior", lambda: all(look(p) == first[p] for p in PLACES))
        used.append(memory(terminal))
        print(f"50 stocks down {down:.1f} s, up {up:.1f} s, {used[-1]} MB")
    assert used[1] - used[0] < 30, used

    for code in ("600000", "SH000001"):
        terminal.type(code)
        time.sleep(0.5)
        terminal.key("Return")
        for name, y in PARTS.items():
            terminal.click(window, 15, y)
            time.sleep(1)
            terminal.picture(f"stock-{code}-{name}")
    assert terminal.stop() == 0
