"""Automated trades: the demo user's own shows its orders, and stopping it takes back the open one; a new one is made from a
strategy, buys, is there on the next trading day, is stopped while the service keeps silent, and deleted."""
import configparser, json, time
from terminal import Terminal, repeat, wait_for

PAGE = (313, 14)                        # "策略交易"
ROW, NEXT = 209, 234                    # the first trades of the list
RUN, VIEW, DELETE = 1378, 1446, 1514    # the buttons of each
ADD, BACK = (69, 563), (45, 58)
YES = (250, 165)                        # "确 定" of a question
ORANGE, INFO = (255, 119, 0), (251, 204, 110)


def kept(terminal, name):
    file = terminal.folder / "system/mdlink/services" / name
    return json.loads(file.read_text()) if file.exists() else {}


def trades(terminal):
    """Name and state of each, as the service keeps them."""
    return {trade["jymc"]: trade["yxzt"] for trade in kept(terminal, "user/10001.json").get("trades", [])}


def ask(terminal, window, x, y, title):
    """Presses a button of the list, and says yes."""
    def asked():
        return next((one for one, name in terminal.windows().items() if name == title), None)
    question = repeat(lambda: terminal.click(window, x, y), asked, title)
    repeat(lambda: terminal.click(question, *YES), lambda: question not in terminal.windows(), "the question is answered")


def choose(terminal, dialog, y):
    terminal.click(dialog, 200, y)
    time.sleep(0.4)
    terminal.key("Down", "Return")
    time.sleep(0.2)


def open_page(terminal):
    window = terminal.sign_in()
    repeat(lambda: terminal.click(window, *PAGE), lambda: "page trade_strategy.json" in terminal.log(), "the page")
    wait_for(lambda: len(terminal.colours(130, ROW - 8, 90, 16)) > 8, "the first trade")
    return window


with Terminal() as terminal:
    window = open_page(terminal)
    repeat(lambda: terminal.click(window, VIEW, ROW), lambda: "page trade_strategy_detail.json" in terminal.log(), "the first trade's page")
    wait_for(lambda: len(terminal.colours(820, 430, 300, 70)) > 20, "its orders")
    terminal.picture("strategy-trade")

    terminal.click(window, *BACK)
    wait_for(lambda: terminal.log().count("page trade_strategy.json") > 1, "back at the list")
    wait_for(lambda: len(terminal.colours(130, ROW - 8, 90, 16)) > 8, "the list")
    open_orders = lambda: [order for order in kept(terminal, "account/80010001.json")["orders"]
                           if order["mark"] == "s1" and int(order["matched"]) + int(order["withdrawn"]) < int(order["quantity"])]
    assert len(open_orders()) == 1, open_orders()
    ask(terminal, window, RUN, ROW, "停止提示")
    wait_for(lambda: trades(terminal).get("低估值反弹交易") == 0, "the service has stopped it")
    wait_for(lambda: not open_orders(), "its open order is taken back")

    ask(terminal, window, DELETE, NEXT, "删除提示")
    wait_for(lambda: "放量突破交易" not in trades(terminal), "the other trade is deleted")
    first_name = lambda: terminal.pixels(130, ROW - 8, 90, 16)
    before = first_name()
    dialog = repeat(lambda: terminal.click(window, *ADD), lambda: next((i for i, n in terminal.windows().items() if n == "新增交易"), None), "the dialog")
    choose(terminal, dialog, 60)
    terminal.click(dialog, 200, 103)
    terminal.type("mine")
    choose(terminal, dialog, 145)
    terminal.click(dialog, 200, 187)
    time.sleep(0.4)
    terminal.key("Down", "Down", "Return")                      # the first strategy has its trade
    time.sleep(0.2)
    terminal.picture("strategy-trade-new")
    repeat(lambda: terminal.click(dialog, 350, 246), lambda: dialog not in terminal.windows(), "the dialog closes")
    wait_for(lambda: "mine" in trades(terminal), "the service has the new trade")
    wait_for(lambda: first_name() != before, "it stands on top")
    ask(terminal, window, RUN, ROW, "运行提示")
    wait_for(lambda: trades(terminal).get("mine") == 1, "it runs")
    terminal.stop()

    # The next trading day. The service now takes its time to answer what is asked of trades.
    settings = configparser.ConfigParser()
    settings.optionxform = str
    ini = terminal.folder / "system/mdlink.ini"
    settings.read(ini)
    settings["market"]["clock"] = "2024-01-08 10:30:00"
    settings["services"] = {"late": "tradeStrategy_mgr::oprStrategy 5000"}
    with open(ini, "w") as file:
        settings.write(file, space_around_delimiters=False)
    (terminal.folder / "logs").rename(terminal.folder / "logs-before")
    window = open_page(terminal)
    wait_for(lambda: {INFO, ORANGE} & terminal.colours(900, 735, 600, 60), "what it bought, or could not, in the log")
    terminal.picture("strategy-trade-next-day")

    ask(terminal, window, RUN, ROW, "停止提示")
    wait_for(lambda: ORANGE in terminal.colours(360, ROW - 8, 70, 16), "nobody has confirmed it yet")
    terminal.picture("strategy-trade-silent")
    wait_for(lambda: (153, 153, 153) in terminal.colours(360, ROW - 8, 20, 16), "stopped")
    ask(terminal, window, DELETE, ROW, "删除提示")
    wait_for(lambda: "mine" not in trades(terminal), "deleted")
    assert terminal.stop() == 0
