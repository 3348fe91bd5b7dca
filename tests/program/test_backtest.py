"""A saved strategy is copied and tested: from the click to the report, with its figures, curves and trades. Then the
program ends while the next test runs."""
import re, time
from terminal import Terminal, patience, repeat, wait_for

RUN, REPORT = (1082, 170), (60, 250, 100, 20)                   # the button; the first figure of the report


def shown(terminal, *area):
    return len(terminal.colours(*area)) > 3


with Terminal(stocks=5000) as terminal:
    window = terminal.sign_in()
    page = lambda name: re.search(rf"page {name}", terminal.log())
    repeat(lambda: terminal.click(window, 205, 14), lambda: page("myStrategy.json"), "the user's strategies")
    repeat(lambda: terminal.click(window, 400, 168, times=2), lambda: page("my_strategy_detail.json"), "one of them")
    repeat(lambda: terminal.click(window, 1526, 105), lambda: page("createStrategy.json"), "a copy of it")
    enabled = lambda: (0x23, 0x60, 0xc6) in terminal.colours(RUN[0] - 36, RUN[1] - 12, 4, 4)
    repeat(lambda: terminal.click(window, 283, 84), enabled, "a strategy that can be tested")

    start = time.monotonic()
    repeat(lambda: terminal.click(window, *RUN), lambda: "Report ready" in terminal.log(), "the report")
    wait_for(lambda: shown(terminal, *REPORT), "its first figure")
    print(f"from the click to the report: {time.monotonic() - start:.1f} s")
    terminal.picture("backtest")
    def trades():
        terminal.click(window, 700, 600, button=5, times=20)
        return shown(terminal, 200, 790, 80, 20) and shown(terminal, 475, 924, 100, 14)
    wait_for(trades, "its trades, and the numbers of their pages")
    terminal.picture("backtest-trades")

    terminal.click(window, *RUN)
    start = time.monotonic()
    assert terminal.stop() == 0
    assert time.monotonic() - start < 3 * patience, "the end waited for a run"
