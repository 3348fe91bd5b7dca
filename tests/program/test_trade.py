"""A day of trading by mouse and keys: buy, cancel the rest, sell, transfer, look at past orders, lock. Then orders while the
broker is late, refuses and cuts the line. At the end its book and the pages tell the same, and the user signs out."""
import signal, time
from broker import MENU, Broker, answer, order, press
from terminal import Terminal, repeat, run, wait_for

ENTRUST, LOGOUT = "1010100", "3020100"
TOP, ROW = 158, 28                          # the first row of the list of today's orders


def rows_of_orders(terminal, window):
    terminal.click(window, 70, MENU["orders"])
    time.sleep(1)
    rows = 0
    while len(terminal.colours(218, TOP + rows * ROW - 8, 60, 16)) > 3:
        rows += 1
    return rows


def may_be_old(terminal):
    """The note below the list of today's orders."""
    return any(red > 200 and 80 < green < 160 and blue < 60 for red, green, blue in terminal.colours(215, 956, 300, 22))


broker = Broker()
try:
    with Terminal(clock="2024-01-05 10:30:00 stopped", broker=broker.port) as terminal:
        window = terminal.sign_in()
        order(terminal, window, "buy", "600002", 100000)        # more than is offered of a small company
        press(terminal, "委托结果")
        partly = wait_for(lambda: [o for o in broker.orders() if o["status"] == "7"], "partly filled")[0]

        terminal.click(window, 70, MENU["cancel"])
        wait_for(lambda: all(max(colour) < 100 for colour in terminal.colours(215, 350, 10, 10)), "the order form gives way")
        wait_for(lambda: len(terminal.colours(240, 185, 60, 16)) > 3, "the open order")
        terminal.click(window, 226, 192)
        terminal.click(window, 1413, 125)
        terminal.picture("trade-cancel")
        answer(terminal, "提示")
        cancelled = wait_for(lambda: [o for o in broker.orders() if o["number"] == partly["number"] and int(o["withdrawn"]) > 0], "the rest is cancelled")[0]
        assert int(cancelled["matched"]) + int(cancelled["withdrawn"]) == 100000, cancelled

        order(terminal, window, "sell", "000001", 200)
        press(terminal, "委托结果")
        wait_for(lambda: [o for o in broker.orders() if o["isSale"] in ("true", "1") and int(o["quantity"]) == 200], "sold")

        terminal.click(window, 70, MENU["transfer"])
        time.sleep(0.5)
        terminal.click(window, 350, 227)
        terminal.type("1000.5")
        terminal.key("Tab")
        terminal.type("888888")
        terminal.click(window, 350, 317)
        terminal.picture("trade-transfer")
        answer(terminal, "提示")
        press(terminal, "委托结果")
        terminal.key("Return")                                  # one too many: no chart takes the place of the form
        transfer = wait_for(lambda: broker.book().get("transfers"), "the transfer")
        assert len(transfer) == 1 and int(transfer[0]["amount"]) == 100050, transfer

        terminal.click(window, 70, MENU["past"])
        wait_for(lambda: len(terminal.colours(218, 190 + 20 * ROW, 60, 16)) > 3, "past orders")
        terminal.picture("trade-past")

        terminal.click(window, 1266, 88)
        wait_for(lambda: len(terminal.colours(30, 110, 120, 300)) < 3, "the menu is hidden")
        terminal.picture("trade-locked")
        terminal.type("123457")
        terminal.key("Return")
        assert len(terminal.colours(30, 110, 120, 300)) < 3, "still locked"
        terminal.click(window, 760, 379)
        terminal.key("ctrl+a", "Tab")                           # typed beside the field it is no search for a stock either
        terminal.type("123456")
        terminal.key("Return")
        wait_for(lambda: len(terminal.colours(30, 110, 120, 300)) > 3, "open again")

        # Each fault strikes one order; only one that the broker refused is missing from its book.
        for fault, taken in (f"late {ENTRUST} 700", True), (f"refuse {ENTRUST} 0 251259", False), (f"dropAfter {ENTRUST} 0", True):
            before = len(broker.orders())
            broker.fault(fault)
            order(terminal, window, "buy", "600000", 100)
            terminal.window("委托结果")
            terminal.picture("trade-" + fault.split()[0])
            press(terminal, "委托结果")
            time.sleep(1.5)                                     # the book is written every second; nothing more may come
            assert len(broker.orders()) == before + taken, fault
        wait_for(lambda: rows_of_orders(terminal, window) == len(broker.orders()), "as many orders as in the broker's book")
        terminal.picture("trade-orders")

        # The broker falls silent under an order: until he is heard again, the list that does not show it says that it may be old.
        before, sent = len(broker.orders()), broker.fault("seen " + ENTRUST)
        broker.fault(f"silence {ENTRUST} 0")
        order(terminal, window, "buy", "600000", 100)
        wait_for(lambda: broker.fault("seen " + ENTRUST) != sent, "the order is there")
        broker.process.send_signal(signal.SIGSTOP)
        terminal.click(window, 70, MENU["orders"])
        wait_for(lambda: may_be_old(terminal), "the list says that it may be old")
        terminal.window("委托结果")                             # nobody knows what became of it
        terminal.picture("trade-unknown")
        assert may_be_old(terminal)
        broker.process.send_signal(signal.SIGCONT)
        press(terminal, "委托结果")
        wait_for(lambda: rows_of_orders(terminal, window) == len(broker.orders()) == before + 1 and not may_be_old(terminal), "the order shows")

        # Whoever searches for a stock sees its chart, also when the terminal covers the one of another.
        def search(code):
            terminal.type(code)
            time.sleep(0.3)
            terminal.key("Return")
        chart = lambda: any(blue > 200 and red < 60 for red, _, blue in terminal.colours(2, 75, 26, 50))      # the chosen part of the stock's page
        repeat(lambda: search("600000"), chart, "the stock's page")
        repeat(lambda: terminal.click(window, 1260, 14), lambda: not chart(), "the terminal over it")
        repeat(lambda: search("000001"), chart, "the other stock's chart")

        assert int(broker.fault("seen " + LOGOUT)) == 0
        terminal.click(window, 1586, 14)
        question = terminal.window("退出程序")
        repeat(lambda: terminal.click(question, 148, 274), lambda: terminal.process.poll() is not None, "the terminal ends")
        assert terminal.process.returncode == 0
        assert int(broker.fault("seen " + LOGOUT)) == 1, "the broker knows that the user has gone"
finally:
    broker.process.kill()
    broker.process.wait()
