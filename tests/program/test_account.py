"""The account's own dialogs: a new account from a web page, two agreements, what the day needs, messages and reports, the end."""
import json, os, time
from terminal import Terminal, run, wait_for

# Its link lies above all dialogs: a click too many on one of these meets nothing.
PAGE = """<!doctype html><body style="background:#101216"><div style="height:120px" onclick="qnClient.toRegister()">注册</div></body>"""
MAIN = r"交易系统\(v"


def goes(terminal, window, action):
    """Repeats what a busy desktop lost, until the window has gone."""
    def tried():
        action()
        time.sleep(0.3)
        return window not in terminal.windows()
    wait_for(tried, "the window goes")


def comes(terminal, name, action):
    """Repeats what a busy desktop lost, until the window is there."""
    def tried():
        if name not in terminal.windows().values():
            action()
            time.sleep(0.5)
        return name in terminal.windows().values()
    wait_for(tried, f"a window named {name}", 60)
    return terminal.window(f"^{name}$")


def user_file(terminal):
    file = terminal.folder / "system/mdlink/services/user/10001.json"
    return json.loads(file.read_text()) if file.exists() else {}


def greetings(terminal):
    """Two agreements, one of them signed already; then the reminder, which leads to the reports."""
    agreements = terminal.window("协议签署", 60)
    terminal.picture("agreements")
    def sign():
        terminal.click(agreements, 230, 570)
        terminal.click(agreements, 550, 570)
    goes(terminal, agreements, sign)
    assert all(one["selectStatus"] for one in user_file(terminal)["agreements"])
    def follow():
        for one, name in terminal.windows().items():
            if name == "系统通知":
                terminal.click(one, 450, 500)
    return comes(terminal, "合规风控", follow)


def reports(terminal, dialog):
    file = terminal.folder / "my-report.xls"
    def choose(name, button):
        chooser = comes(terminal, name, lambda: terminal.click(dialog, *button))
        def fill():
            terminal.click(chooser, 300, 440)
            terminal.key("ctrl+a")
            terminal.type(str(file))
            time.sleep(0.3)
            terminal.click(chooser, 550, 476)
        goes(terminal, chooser, fill)
    choose("选择保存位置", (300, 206))
    wait_for(file.exists, "the report lies where it was wanted")
    time.sleep(0.5)
    choose("选择文件", (300, 258))
    wait_for(lambda: (user_file(terminal).get("report") or {}).get("name") == file.name, "the report is with the service")
    terminal.picture("report")
    goes(terminal, dialog, lambda: terminal.click(dialog, 485, 15))


def register(terminal, window):
    terminal.click(window, 157, 45)
    dialog = comes(terminal, "账号注册", lambda: terminal.click(window, 500, 130, times=2))
    time.sleep(0.5)
    terminal.type("13900000009")                    # its first field has the keys, though the second click went to the page
    terminal.click(dialog, 406, 204)
    time.sleep(1.5)
    terminal.click(dialog, 200, 204)
    terminal.type("888888")
    terminal.click(dialog, 250, 260)
    terminal.type("abc123")
    terminal.picture("register")
    done = comes(terminal, "提示", lambda: terminal.click(dialog, 300, 350))
    terminal.picture("registered")
    goes(terminal, done, lambda: terminal.key("Escape"))
    goes(terminal, dialog, lambda: terminal.click(dialog, 585, 15))
    assert "abc123" not in terminal.log() and "888888" not in terminal.log()


def messages(terminal, window):
    center = comes(terminal, "消息中心", lambda: terminal.click(window, 1392, 14))
    time.sleep(0.5)
    terminal.picture("messages")
    wait_for(lambda: terminal.click(center, 720, 54) or user_file(terminal).get("notices") == [], "no notice is left")
    goes(terminal, center, lambda: terminal.click(center, 735, 14))
    settings = terminal.window("消息设置")
    time.sleep(0.5)
    terminal.picture("message-settings")
    goes(terminal, settings, lambda: terminal.key("Escape"))


with Terminal() as terminal:
    (terminal.folder / "Page/html/register.html").write_text(PAGE)
    page = terminal.folder / "Page/blocklist.json"
    page.unlink()                                   # a hard link to the built one
    page.write_text(json.dumps({"CONTENTNAME": "WebBrowser", "Archive": {"mainModule": True, "url": "#localfile#/register.html"}}))

    desktop = terminal.folder / "zenity"            # the file dialog that some desktops bring: not to be taken
    desktop.write_text("#!/bin/sh\n")
    desktop.chmod(0o755)
    os.environ["PATH"] = f"{terminal.folder}:{os.environ['PATH']}"

    terminal.log_in()
    window = terminal.window(MAIN)
    reports(terminal, greetings(terminal))
    register(terminal, window)

    leave = comes(terminal, "退出程序", lambda: terminal.click(window, 1586, 14))
    terminal.picture("leave")
    goes(terminal, leave, lambda: terminal.click(leave, 250, 274))
    assert terminal.process.poll() is None, "the user stays"

    messages(terminal, window)
    leave = comes(terminal, "退出程序", lambda: terminal.click(window, 1586, 14))
    terminal.click(leave, 148, 274)
    assert terminal.process.wait(20) == 0
