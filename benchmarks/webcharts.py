#!/usr/bin/python3
"""webcharts.py FOLDER [PICTURES]: draws the page beside this file in a browser without a window, which paints without a
graphics card, and prints for each chart the processor time of a frame in ms. FOLDER holds what webcharts.sh fetched."""
import base64
import json
import os
import shutil
import subprocess
import sys
import tempfile
import time

FRAMES = 100


class Browser:
    """Speaks with it over two pipes, which it finds as its descriptors 3 and 4."""

    def __init__(self, page, profile):
        commands, self.commands = os.pipe()
        self.answers, answers = os.pipe()

        def pipes():
            read, write = os.dup(commands), os.dup(answers)
            os.dup2(read, 3)
            os.dup2(write, 4)
        self.process = subprocess.Popen(
            ["chromium-headless-shell", "--no-sandbox", "--disable-gpu", "--disable-accelerated-2d-canvas", "--window-size=1600,900",
             "--allow-file-access-from-files", "--remote-debugging-pipe", f"--user-data-dir={profile}", page],
            preexec_fn=pipes, close_fds=False, stderr=subprocess.DEVNULL)
        os.close(commands)
        os.close(answers)
        self.rest, self.number, self.session = b"", 0, None
        target = next(t for t in self.call("Target.getTargets")["targetInfos"] if t["type"] == "page")
        self.session = self.call("Target.attachToTarget", targetId=target["targetId"], flatten=True)["sessionId"]

    def call(self, method, **values):
        self.number += 1
        message = {"id": self.number, "method": method, "params": values}
        if self.session:
            message["sessionId"] = self.session
        os.write(self.commands, json.dumps(message).encode() + b"\0")
        while True:
            while b"\0" not in self.rest:
                more = os.read(self.answers, 1 << 20)
                if not more:
                    sys.exit("the browser ended")
                self.rest += more
            one, self.rest = self.rest.split(b"\0", 1)
            answer = json.loads(one)
            if answer.get("id") == self.number:
                if "error" in answer:
                    sys.exit(f"{method} {values}: {answer['error']}")
                return answer["result"]

    def run(self, script):
        result = self.call("Runtime.evaluate", expression=script, awaitPromise=True)
        if "exceptionDetails" in result:
            sys.exit(f"{script}: {result['exceptionDetails']}")
        return result["result"].get("value")

    def processor_time(self):
        """Of the thread that runs the page and paints its canvases."""
        return next(m["value"] for m in self.call("Performance.getMetrics")["metrics"] if m["name"] == "ThreadTime")

    def end(self):
        self.process.terminate()
        self.process.wait()


def measure(name, page, picture):
    with tempfile.TemporaryDirectory(ignore_cleanup_errors=True) as profile:
        browser = Browser(page, profile)
        try:
            browser.call("Performance.enable", timeDomain="threadTicks")
            while browser.run("document.readyState + typeof frames") != "completefunction":
                time.sleep(0.01)
            browser.run(f"open({json.dumps(name)})")
            browser.run("frames(40)")                # until the page's code has been compiled
            before = browser.processor_time()
            shown = browser.run(f"frames({FRAMES})")
            print(f"{name} {1000 * (browser.processor_time() - before) / FRAMES:.2f} ms a frame, {shown:.0f} candles", flush=True)
            if picture:
                with open(f"{picture}/{name}.png", "wb") as file:
                    file.write(base64.b64decode(browser.call("Page.captureScreenshot")["data"]))
        finally:
            browser.end()


folder = os.path.abspath(sys.argv[1])
page = shutil.copy(os.path.join(os.path.dirname(os.path.abspath(__file__)), "webcharts.html"), folder)
for chart in ("klinecharts", "lightweight-charts"):
    measure(chart, f"file://{page}", sys.argv[2] if len(sys.argv) > 2 else None)
