"""The page of a stock while the market moves: fifty stocks by Page Down, and back by Page Up; name, column and chart show the same
one. Then pictures of its six parts for stocks of all kinds."""
import time
from terminal import Terminal, run, wait_for

PARTS = {"minutes": 100, "k-lines": 160, "company": 215, "four": 270, "prices": 325, "ticks": 385}       # y of the tabs at the left
WIDTH = 1600
# What tells a stock and stands still: name, code and kind over the column, the name over the chart.
PLACES = {"column": (WIDTH - 290, 75, 280, 32), "chart": (36, 100, 56, 20)}


def look():
    return {name: terminal.pixels(*place) for name, place in PLACES.items()}


def settled():
    """What the page shows once it stands still."""
    before = look()
    time.sleep(0.3)
    return before if look() == before else None


def memory(terminal):
    with open(f"/proc/{terminal.process.pid}/status") as status:
        return next(int(line.split()[1]) for line in status if line.startswith("VmRSS")) // 1024


def fifty(key):
    run("xdotool", "key", "--delay", 30, *[key] * 50)
    return wait_for(settled, f"the page after 50 times {key}")


with Terminal() as terminal:
    window = terminal.enter()
    terminal.type("600000")
    terminal.key("Return")
    terminal.wait_for_log(r"page stock_detail\.json")
    time.sleep(1)
    first = wait_for(settled, "the page of the stock")

    used = []
    for _ in range(2):
        start = time.monotonic()
        last = fifty("Next")
        took = time.monotonic() - start
        assert all(last[place] != first[place] for place in PLACES), "the page stayed behind"
        fifty("Prior")
        wait_for(lambda: look() == first, "every part comes back")
        used.append(memory(terminal))
        print(f"50 stocks in {took:.1f} s, {used[-1]} MB")
    assert used[1] - used[0] < 30, used

    # 600092 does not trade on that day; the market has no funds, a B share has three decimals as they have.
    for name, code in {"share": "600000", "index": None, "b-share": "900901", "suspended": "600092"}.items():
        if code:
            terminal.type(code)
            time.sleep(0.5)
        terminal.key("Return" if code else "F3")
        for part, y in PARTS.items():
            terminal.click(window, 15, y)
            time.sleep(1.3 if part == "company" else 0.4)
            terminal.picture(f"stock-{name}-{part}")
    assert terminal.stop() == 0
