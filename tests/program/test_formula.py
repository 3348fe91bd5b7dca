"""A formula is given a fault, mended, kept under a new name, shown on the chart, is there after a restart, and is changed."""
from terminal import Terminal, repeat, run, wait_for

COLOURS = {"fault": (255, 45, 75), "passed": (1, 213, 106)}
LINE, OTHER = (0xE0, 0x90, 0x20), (0x20, 0x90, 0xE0)    # nothing else on a chart has these colours


def choose(terminal, main, title):
    """Opens the manager from the menu of settings and the formula of that name in the editor."""
    width = int(run("xdotool", "getwindowgeometry", "--shell", main).split("WIDTH=")[1].split()[0])
    def opened():
        terminal.click(main, width - 150, 14)
        menu = [w for w in terminal.windows() if w != main]
        if menu:
            terminal.key("Down", "Down", "Return")
        return [w for w, name in terminal.windows().items() if name == "公式管理"]
    manager = wait_for(opened, "the formula manager")[0]
    terminal.click(manager, 630, 68)
    terminal.type(title)
    terminal.key("Return")
    return manager


def says(terminal, editor, kind):
    """The result below the code has that colour."""
    place = dict(line.split("=") for line in run("xdotool", "getwindowgeometry", "--shell", editor).split() if "=" in line)
    return wait_for(lambda: COLOURS[kind] in terminal.colours(int(place["X"]) + 292, int(place["Y"]) + 605, 300, 30), f"the message: {kind}")


def is_on_chart(terminal, colour=LINE):
    return colour in terminal.colours(40, 790, 1200, 130)


def write(terminal, editor, code):
    """In place of the formula's own, and stores it."""
    terminal.click(editor, 500, 300)
    terminal.key("ctrl+a")
    terminal.type(code)
    terminal.click(editor, 660, 655)
    wait_for(lambda: editor not in terminal.windows(), "the editor closes")


def close_manager(terminal):
    manager = terminal.window("公式管理")
    repeat(lambda: run("xdotool", "windowactivate", manager, "sleep", 0.2, "key", "Escape"),
           lambda: manager not in terminal.windows(), "the manager closes")


with Terminal(stocks=60) as terminal:
    main = terminal.enter()
    manager = choose(terminal, main, "MACD")
    terminal.picture("formula-manager")
    terminal.click(manager, 70, 655)
    said = terminal.window("提示")
    repeat(lambda: terminal.key("Return"), lambda: said not in terminal.windows(), "Return answers that it is a common one now")
    terminal.click(manager, 650, 655)
    editor = terminal.window("公式编辑器")

    terminal.click(editor, 500, 300)
    terminal.key("ctrl+a")
    terminal.type("HH")
    terminal.key("Escape", "ctrl+a")                # closes the list of functions, not the editor
    for line in "A:=MA(C,5);", "B:=A+1", "X:A+B;":
        terminal.type(line)
        terminal.key("Return")
    terminal.click(editor, 720, 225)
    says(terminal, editor, "fault")
    terminal.picture("formula-fault")

    terminal.key("End")
    terminal.type(";")
    terminal.click(editor, 720, 225)
    says(terminal, editor, "passed")
    terminal.click(editor, 150, 65)
    terminal.key("ctrl+a")
    terminal.type("MINE5")
    terminal.picture("formula-mended")
    terminal.click(editor, 660, 655)
    wait_for(lambda: editor not in terminal.windows(), "the editor closes")

    manager = terminal.window("公式管理")                       # it has chosen what was stored
    repeat(lambda: terminal.click(manager, 650, 655), lambda: manager not in terminal.windows(), "the editor opens again")
    write(terminal, terminal.window("公式编辑器"), "X:MA(C,5),COLORE09020,LINETHICK3;")
    close_manager(terminal)
    run("xdotool", "windowactivate", main)
    terminal.open_chart()
    def pick():
        terminal.type("MINE5")
        terminal.key("Return")
    repeat(pick, lambda: is_on_chart(terminal), "the formula's line below the candles")
    terminal.picture("formula-chart")
    assert terminal.stop() == 0

    main = terminal.enter()
    terminal.open_chart()
    wait_for(lambda: is_on_chart(terminal), "the formula's line after a restart")
    manager = choose(terminal, main, "MINE5")
    terminal.picture("formula-kept")
    terminal.click(manager, 650, 655)
    write(terminal, terminal.window("公式编辑器"), "X:MA(C,5),COLOR2090E0,LINETHICK3;")
    close_manager(terminal)
    wait_for(lambda: is_on_chart(terminal, OTHER), "the chart shows the formula as it is now")
    assert terminal.stop() == 0
