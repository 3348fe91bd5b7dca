"""A broker of its own, and the questions that the terminal asks about its orders."""
import json, os, pathlib, subprocess, tempfile, time
from terminal import repeat, run, wait_for


class Broker:
    def __init__(self):
        self.folder = tempfile.TemporaryDirectory()
        self.process = subprocess.Popen([os.environ["BROKER"], self.folder.name], stdin=subprocess.PIPE, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        self.port = int(self.process.stdout.readline())

    def fault(self, line):
        print(line, file=self.process.stdin, flush=True)
        return self.process.stdout.readline()

    def book(self):
        for file in pathlib.Path(self.folder.name).rglob("80010001.json"):
            try:
                return json.loads(file.read_text())
            except ValueError:
                pass
        return {}

    def orders(self):
        return self.book().get("orders") or []


def answer(terminal, title):
    """Return in the dialog of that title, once it has the keys."""
    dialog = terminal.window(title)
    wait_for(lambda: run("xdotool", "getactivewindow").strip() == dialog, f"{title} has the keys")
    time.sleep(0.6)                                             # a Return right after it came says nothing
    repeat(lambda: terminal.key("Return"), lambda: dialog not in terminal.windows(), f"{title} goes")
