"""Orders by keys alone, from the search key "JY" to the filled order: a purchase, a sale of half of what is held, a cancel. Then one
after the other at three speeds, and two each while the broker is late, refuses, is silent and cuts the line. Then by mouse alone in
the smallest window: sales with every quick button. An update is offered meanwhile, and takes no key."""
import itertools, time
from broker import MENU, Broker, answer, press, size
from terminal import Terminal, repeat, run, wait_for

HELD, PART = 1000, 100                      # of the two stocks that the broker knows of: 500 are sold in five parts
OFFER = '{"code":0,"data":{"version_low":"1.0.0.0","sjb":{"version":"1.1.1.999","upgradeType":"2","upgradeInstruction":"x"}}}'
SPEEDS = (12, 0.1), (40, 0.3), (100, 0.8)  # ms between two keys, s between two orders
ENTRUST = "1010100"
FAULTS = {f"late {ENTRUST} 3000": True, f"refuse {ENTRUST} 0 251259": False, f"silence {ENTRUST} 0": True, f"dropAfter {ENTRUST} 0": True}     # taken?
QUICK = {"1/5": 464, "1/4": 407, "1/3": 350, "1/2": 294, "all": 236}


def is_priced(terminal, x=575, y=265):
    return len(terminal.colours(x, y, 60, 20)) > 10             # more than a dash


def type_on(terminal, orders):
    """Types them without a look at what became of the one before; how often something had to be read before the question."""
    told = 0
    dialog = lambda: [one for one in [run("xdotool", "getactivewindow").strip()] if terminal.windows().get(one, "") in ("提示", "买入交易确认")]
    for (code, quantity), (delay, pause) in zip(orders, itertools.cycle(SPEEDS)):
        keys = lambda *names: run("xdotool", "key", "--delay", delay, *names)
        keys(*code, "Return")
        wait_for(lambda: is_priced(terminal), "its prices")
        keys("Return", *str(quantity), "Return", "Return")
        asked = False
        while not asked:
            [shown] = wait_for(dialog, "something to answer")
            asked = terminal.windows().get(shown) != "提示"
            told += not asked
            time.sleep(0.6)
            repeat(lambda: terminal.key("Return"), lambda: shown not in terminal.windows(), "it goes")
        wait_for(lambda: not dialog(), "the form has the keys again")
        time.sleep(pause)
    return told


broker = Broker()
try:
    with Terminal(clock="2024-01-05 10:30:00 stopped", broker=broker.port, upgrade=OFFER) as terminal:
        window = terminal.sign_in()
        offer = terminal.window("检查更新")

        def menu(*keys):
            terminal.key(*keys, "Return")
            time.sleep(0.5)

        def order(code, quantity):
            before = len(broker.orders())
            terminal.type(code)
            terminal.key("Return")
            wait_for(lambda: is_priced(terminal), "its prices")
            terminal.key("Tab")
            terminal.type(str(quantity))
            terminal.key("Tab", "Return")
            answer(terminal, "交易确认")
            wait_for(lambda: not is_priced(terminal), "an empty form")
            time.sleep(0.3)                                     # the cursor is back in the code
            last = wait_for(lambda: broker.orders()[before:], "the order")[0]
            assert (last["code"], int(last["quantity"])) == ("SH" + code, quantity), last
            return last

        terminal.type("JY")
        menu()
        menu("Up", "Up", "Up")
        assert order("600000", 200)["status"] == "8"
        terminal.key("Escape")                                  # one too many: the keys stay in the code
        menu("shift+Tab", "Down")
        sale = order("600000", HELD // 2)
        assert sale["isSale"] == "true" and sale["status"] == "8", sale
        menu("shift+Tab", "Up")
        partly = order("600002", 100000)                        # more than is offered of a small company
        menu("shift+Tab", "Down", "Down")
        wait_for(lambda: len(terminal.colours(240, 185, 60, 16)) > 3, "the open order")
        terminal.picture("orders-cancel")
        terminal.key("Down", "space", "Return")
        answer(terminal, "提示")
        wait_for(lambda: [o for o in broker.orders() if o["number"] == partly["number"] and int(o["withdrawn"]) > 0], "the rest is cancelled")

        terminal.click(window, 70, MENU["buy"])
        time.sleep(0.5)
        made = lambda: [(order["code"][2:], int(order["quantity"])) for order in broker.orders()[before:]]
        before = len(broker.orders())
        typed = [(("600000", "000001")[i % 2], 100 * (i + 1)) for i in range(14)]
        assert type_on(terminal, typed) == 0
        wait_for(lambda: made() == typed, "each of them, once")
        for fault, taken in FAULTS.items():
            before = len(broker.orders())
            broker.fault(fault)
            typed = [("600000", 100), ("000001", 200)]
            told = type_on(terminal, typed)                     # what became of the first, unless it was taken by then
            assert told == 1 or (told == 0 and "late" in fault), (fault, told)
            wait_for(lambda: made() == typed[not taken:], fault)

        repeat(lambda: terminal.click(offer, 465, 15), lambda: offer not in terminal.windows(), "the offer goes")
        before = len(broker.orders())
        terminal.type("600000")
        terminal.key("Return")
        wait_for(lambda: is_priced(terminal), "its prices")
        terminal.key("Return")
        terminal.type("3")
        terminal.click(window, 1557, 14)
        wait_for(lambda: size(window) == [1280, 768], "the smallest window")
        terminal.type("00")                                     # the window's buttons leave the keys to the quantity, as it stands
        terminal.key("Return", "Return")
        answer(terminal, "交易确认")
        wait_for(lambda: made() == [("600000", 300)], "all of it")
        press(terminal, "委托结果")
        terminal.click(window, 70, 146)
        for name, x in QUICK.items():
            before = len(broker.orders())
            terminal.click(window, 877, 216, times=2)           # the other stock that can be sold
            wait_for(lambda: is_priced(terminal, 735, 381), "its prices")
            terminal.click(window, x, 322)
            terminal.picture("orders-quick")
            terminal.click(window, 350, 359)
            press(terminal, "交易确认")
            press(terminal, "委托结果")
            sold = wait_for(lambda: broker.orders()[before:], "the sale")
            assert [(o["code"], int(o["quantity"]), o["isSale"]) for o in sold] == [("SZ000001", PART, "true")], (name, sold)
            time.sleep(0.5)                                     # a click right after a dialog has gone chooses nothing
finally:
    broker.process.kill()
    broker.process.wait()
