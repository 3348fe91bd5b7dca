"""The terminal as a user meets it: menus, search, the way back, the theme, a second start, every way to end it."""
import json, os, re, signal, subprocess, time
from terminal import Terminal, run, wait_for

MAIN = r"交易系统\(v"
MENUS = {"back": (22, 45), "mystock": (67, 45), "increase_ranks": (112, 45), "blocklist": (157, 45)}


def width_of_screen():
    return int(run("xdotool", "getdisplaygeometry").split()[0])


def opened(terminal, page, action):
    """Does the action and waits until the page stands."""
    before = len(terminal.log())
    action()
    terminal.wait_for_log(rf"page {page}\.json", after=before)


def menus_and_the_way_back(terminal):
    window = terminal.enter()
    assert "64 x 64" in run("xprop", "-id", window, "_NET_WM_ICON"), "its own icon; the manager's is smaller"
    click = lambda name: lambda: terminal.click(window, *MENUS[name])
    for page in "increase_ranks", "blocklist", "mystock":
        opened(terminal, page, click(page))
        time.sleep(0.3)
        terminal.picture(f"page-{page}")

    def search():
        terminal.type("600000")
        time.sleep(0.3)
        terminal.picture("search")
        terminal.key("Return")
    opened(terminal, "stock_detail", search)
    for page in "mystock", "blocklist", "increase_ranks", "mystock":
        opened(terminal, page, lambda: terminal.key("Escape"))

    def search_with_a_click():
        terminal.type("80")
        wait_for(lambda: (0x3a, 0x48, 0x6d) in terminal.colours(1500, 716, 8, 4), "the search popup")
        terminal.click(window, 1400, 748)       # its first row; the keys still find their way
        terminal.key("Return")
    opened(terminal, "rank_9", search_with_a_click)
    opened(terminal, "mystock", click("back"))
    assert terminal.stop() == 0


def others_stay_in_front_of_the_large_window(terminal):
    window = terminal.enter()
    size = lambda: [int(n) for n in re.findall(r"(?:WIDTH|HEIGHT)=(\d+)", run("xdotool", "getwindowgeometry", "--shell", window))]
    front = lambda: int(run("xprop", "-root", "_NET_CLIENT_LIST_STACKING").split()[-1], 16)
    full, small = [int(n) for n in run("xdotool", "getdisplaygeometry").split()], [1280, 768]

    def changed(before, after):                 # a click is in vain while the buttons are not in their new places
        terminal.click(window, before[0] - 42, 14)
        end = time.monotonic() + 5
        while size() != after and time.monotonic() < end:
            time.sleep(0.1)
        return size() == after

    for _ in range(2):
        wait_for(lambda: size() == full and front() != int(window), "the desktop's bar stands before the large window")
        wait_for(lambda: changed(full, small), "the window is small")
        wait_for(lambda: changed(small, full), "the window is large again")
    assert terminal.stop() == 0


def the_theme_is_kept(terminal):
    style = terminal.folder / "UserCustom/systemStyle.json"
    style.write_text('{"systemStyle": 1}')
    for _ in range(2):
        terminal.enter()
        wait_for(lambda: max(terminal.colours(400, 10, 40, 8), key=sum) > (200, 200, 200), "a light title bar")
        terminal.picture("light")
        assert terminal.stop() == 0
        assert json.loads(style.read_text())["systemStyle"] == 1
    style.unlink()


def a_second_start_asks(terminal):
    first = terminal.start()
    terminal.window("交易系统$", 60)                       # its login window stands in front: the question must not hide there

    def answered(x):
        process = terminal.start()
        terminal.window("提示")
        terminal.picture("second-start")

        def gone():
            questions = [i for i, name in terminal.windows().items() if name == "提示"]
            for question in questions:
                terminal.click(question, x, 174)
                time.sleep(0.3)
            return not questions
        wait_for(gone, "the question goes")
        return process

    assert answered(313).wait(20) == 0 and first.poll() is None, "the first one stays"
    terminal.start()
    terminal.window("提示")
    assert terminal.stop() == 0 and first.poll() is None, "the system may end the start that asks"

    third = answered(233)
    assert first.wait(30) == 0, "the first one saves and goes"
    terminal.window(MAIN)
    assert third.poll() is None
    assert terminal.stop(signal.SIGHUP) == 0


def every_way_ends_it(terminal):
    for way in "tray", "menu", "signal":
        window = terminal.enter()
        process = terminal.process
        width = int(run("xdotool", "getwindowgeometry", "--shell", window).split("WIDTH=")[1].split()[0])
        if way == "menu":
            terminal.click(window, width - 14, 14)
        elif way == "tray":
            terminal.click(window, width - 70, 14)
            wait_for(lambda: window not in terminal.windows(), "the window is minimised")
            centre = width_of_screen() // 2
            wait_for(lambda: len(terminal.colours(centre - 8, 4, 16, 16)) > 5, "the icon in the tray")
            run("xdotool", "mousemove", centre, 12, "click", "--repeat", 2, "--delay", 60, 1)
            wait_for(lambda: window in terminal.windows(), "a double click brings the window back")
            terminal.click(window, width - 70, 14)                   # it may cover the tray
            wait_for(lambda: window not in terminal.windows(), "the window is minimised again")
            before = len(terminal.windows())
            run("xdotool", "mousemove", centre, 12, "click", 3)
            wait_for(lambda: len(terminal.windows()) > before, "the menu of the tray")
            terminal.picture("tray")
            terminal.key("Down", "Return")
        else:
            process.send_signal(signal.SIGTERM)
        if way != "signal":
            question = terminal.window("退出程序")
            time.sleep(0.3)
            terminal.click(question, 148, 274)
        assert process.wait(20) == 0, way
        wait_for(lambda: not run("pgrep", "-f", str(terminal.folder)), "nothing is left behind")
        assert json.loads((terminal.folder / "UserCustom/config").read_text())["log_level"] == "info"


def logging_out_saves(terminal):
    usual = os.environ["DISPLAY"]
    server = subprocess.Popen(["Xvfb", "-displayfd", "1", "-noreset"], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
    os.environ["DISPLAY"] = ":" + server.stdout.readline().strip()
    try:
        process = terminal.start()
        terminal.window("交易系统$", 60)
        server.terminate()
        assert process.wait(20) == 1, "it ends by itself, once all that waited is written"
    finally:
        os.environ["DISPLAY"] = usual


def without_a_display_it_says_so(terminal):
    started = subprocess.run([terminal.folder / "Vorantis"], env={"DISPLAY": f":{60000 + os.getpid()}"}, capture_output=True, text=True, timeout=60)
    assert started.returncode == 1 and "no display" in started.stderr, started


def a_damaged_folder_does_no_harm(terminal):
    def damaged(name, text):
        file = terminal.folder / name
        file.unlink(missing_ok=True)                        # it is shared with the built program
        file.write_text(text)

    for name in "system/PinYin.txt", "system/settings.json", "channel.ini", "UserCustom/systemStyle.json", "UserCustom/customArchive.json":
        damaged(name, "{[\0" * 1000)
    damaged("Page/mystock.json", "[" * 1000000)
    window = terminal.enter(told=2)
    opened(terminal, "increase_ranks", lambda: terminal.click(window, *MENUS["increase_ranks"]))
    assert terminal.stop() == 0
    damaged("res/fonts/regular.otf", "")
    assert terminal.start().wait(20) == 1, "no letters, no terminal, but no crash either"


for test in every_way_ends_it, menus_and_the_way_back, others_stay_in_front_of_the_large_window, \
            the_theme_is_kept, a_second_start_asks, a_damaged_folder_does_no_harm, logging_out_saves, \
            without_a_display_it_says_so:
    with Terminal() as terminal:
        test(terminal)
    print(test.__name__, "ok")
