"""Web pages inside the window: news that leads to a chart and back, a browser that is killed, many pages in a hurry."""
import json, os, signal, time
from terminal import Terminal, run, wait_for

NEWS, FEEDBACK = (157, 45), (112, 45)           # the menu entries whose pages are web pages here
GROUND = (0x10, 0x12, 0x16)                     # of the program's own pages, dark


def browsers(terminal):
    return [int(line.split()[0]) for line in run("pgrep", "-af", "ZP_Browser").splitlines() if str(terminal.folder) in line]


def web_page(terminal, name, address):
    file = terminal.folder / "Page" / name
    file.unlink(missing_ok=True)                # a hard link to the built one
    file.write_text(json.dumps({"CONTENTNAME": "WebBrowser", "Archive": {"mainModule": True, "url": address}}))


def shown(terminal, what):
    wait_for(lambda: terminal.colours(500, 900, 4, 4) == {GROUND}, what, 60)


with Terminal() as terminal:
    web_page(terminal, "blocklist.json", "#localfile#/10/xw/news.html?code=SH600000&day=2024-01-05&n=1")
    web_page(terminal, "increase_ranks.json", "#addr#/feedback")
    window = terminal.enter()
    terminal.click(window, *NEWS)
    shown(terminal, "the news")
    terminal.picture("news")

    def follow():                               # in vain while the page is still being laid out
        terminal.click(window, 480, 384)
        time.sleep(0.3)
        return "page stock_detail.json" in terminal.log()
    wait_for(follow, "the stock's chart")
    terminal.key("Escape")
    shown(terminal, "the news again")

    os.kill(browsers(terminal)[0], signal.SIGKILL)
    wait_for(lambda: terminal.colours(500, 900, 4, 4) != {GROUND}, "the panel tells that its page has gone")
    terminal.picture("lost-page")
    def load_again():
        terminal.click(window, 800, 627)
        time.sleep(1)
        return terminal.colours(500, 900, 4, 4) == {GROUND}
    wait_for(load_again, "the page loaded again", 60)

    for _ in range(5):
        terminal.click(window, *FEEDBACK)
        terminal.click(window, *NEWS)
    shown(terminal, "the last of ten pages")
    assert len(browsers(terminal)) <= 3, run("pgrep", "-af", "ZP_Browser")
    assert terminal.stop() == 0
    wait_for(lambda: not browsers(terminal), "the browsers end with the terminal")
