"""A formula is given a fault, mended, kept under a new name, and is there after a restart."""
from terminal import Terminal, run, wait_for

COLOURS = {"fault": (255, 45, 75), "passed": (1, 213, 106)}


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


with Terminal(stocks=60) as terminal:
    main = terminal.enter()
    manager = choose(terminal, main, "MACD")
    terminal.picture("formula-manager")
    terminal.click(manager, 650, 655)
    editor = terminal.window("公式编辑器")

    terminal.click(editor, 500, 300)
    terminal.key("ctrl+a")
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
    assert terminal.stop() == 0

    main = terminal.enter()
    manager = choose(terminal, main, "MINE5")
    terminal.picture("formula-kept")
    terminal.click(manager, 650, 655)
    terminal.window("公式编辑器")
    assert terminal.stop() == 0
