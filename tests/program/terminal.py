"""Starts the real terminal in a folder of its own and drives it as a user does. Under tests/harness/with-display."""
import configparser, json, os, pathlib, re, shutil, signal, struct, subprocess, sys, tempfile, time, zlib

built = pathlib.Path(os.environ["PROGRAM_FOLDER"])
pictures = pathlib.Path(os.environ.get("TEST_PICTURES", built.parent / "tests" / "pictures"))
# What somebody has made in the program that he built is not there in the folders of the tests.
tree = pathlib.Path(__file__).parents[2] / "upgrade/install/ProgramTree.cpp"
users = {"cef_cache", *re.findall('"(.+?)"', re.search(r"usersPaths\[\] = \{(.+?)\}", tree.read_text(), re.S)[1])}
patience = int(os.environ.get("PATIENCE", 1))                   # all limits are that much longer: with a sanitizer everything is slow


# The digits of the login window's picture code as it draws them: 14 rows of 11 pixels each.
DIGITS = {
    "0": "0c03f03306186186186186186186186183303f00c0",
    "1": "0001e00e00600600600600600600600600603f81f8",
    "2": "0c03f02300380380300300700600c01c03807f83f0",
    "3": "0c03f00380180180301e00700180180182383f01c0",
    "4": "0600e00e01e03603206204604707f8060060060020",
    "5": "1f03f03006006007807300180180180180387f0180",
    "6": "0401f03006006007e07b06186186186183183f00c0",
    "7": "3f07f80380300600600c00c00c00c00c00c01c0000",
    "8": "0c03f03386187183301f03f16386186186183f00c0",
    "9": "0c03e06306186186186187783f80180380303e0000",
}


def wait_for(condition, what, limit=20):
    """The first true answer of `condition`; fails with `what` when there is none in time."""
    limit *= patience
    end = time.monotonic() + limit
    while time.monotonic() < end:
        if answer := condition():
            return answer
        time.sleep(0.03)
    pictures.mkdir(parents=True, exist_ok=True)
    picture = pictures / f"failed-{pathlib.Path(sys.argv[0]).stem}.png"
    run("scrot", "-o", picture)
    raise AssertionError(f"not in {limit} s: {what}; the screen is in {picture}")


def repeat(action, condition, what, limit=60):
    """Does the action, and again when nothing came of it in 5 s: a busy desktop loses clicks and keys."""
    def tried():
        action()
        end = time.monotonic() + 5 * patience
        while not (answer := condition()) and time.monotonic() < end:
            time.sleep(0.05)
        return answer
    return wait_for(tried, what, limit)


class Program(subprocess.Popen):
    def wait(self, timeout=None):
        return super().wait(timeout and timeout * patience)


def run(*command):
    return subprocess.run([str(c) for c in command], capture_output=True, text=True).stdout


class Terminal:
    """One program folder. `start` and `stop` may be called again and again: what the user did is kept."""

    def __init__(self, clock="2024-01-05 10:30:00", stocks=600, broker=None, web=None, **services):
        self.folder = pathlib.Path(tempfile.mkdtemp(prefix="terminal-", dir=built.parent))
        self.process = None
        own = lambda path, names: [name for name in names if str((pathlib.Path(path) / name).relative_to(built)) in users]
        shutil.copytree(built, self.folder, ignore=own, copy_function=os.link, dirs_exist_ok=True)
        (self.folder / "UserCustom").mkdir()
        (self.folder / "UserCustom/config").write_text(json.dumps({"log_level": "info"}))
        settings = configparser.ConfigParser()
        settings.optionxform = str                              # keys as they are written
        settings.read_dict({"market": {"stocks": stocks, "seed": 1, "clock": clock}, "services": services, "trade": {"port": 0}})
        servers = {"tradeServer": broker and f"127.0.0.1:{broker}", "baseWeb": web}
        settings["servers"] = {name: address for name, address in servers.items() if address}
        with open(self.folder / "system/mdlink.ini", "w") as file:
            settings.write(file, space_around_delimiters=False)

    def __enter__(self):
        return self

    def __exit__(self, *_):
        if self.process and self.process.poll() is None:
            self.process.kill()
            self.process.wait()
        shutil.rmtree(self.folder, ignore_errors=True)

    def start(self):
        self.process = Program([self.folder / "Vorantis"], cwd="/")
        return self.process

    def enter(self, told=0):
        """Starts the terminal and goes on as a visitor; its main window. told: how many things are wrong that he has to know first."""
        self.start()
        login = self.window("交易系统$", 60)
        def gone():
            self.click(login, 538, 373)
            time.sleep(0.3)
            return login not in self.windows()
        wait_for(gone, "the login window goes")
        window = self.window(r"交易系统\(v")
        for _ in range(told):                                   # the main window has the keys for a moment between two of them
            notice = self.window("提示")
            repeat(lambda: self.key("Return"), lambda: notice not in self.windows(), "he has read it")
        wait_for(lambda: run("xdotool", "getactivewindow").strip() == window, "the main window has the focus")
        return window

    def open_chart(self, code="600000"):
        """The stock's K-lines, from any page of the main window."""
        def shown():
            self.type(code)
            time.sleep(0.3)
            self.key("Return")
            time.sleep(0.5)
            return len(self.colours(1320, 90, 80, 40)) > 8      # name and price beside the chart
        wait_for(shown, "the page of the stock")
        self.key("F5")
        wait_for(lambda: len(self.colours(40, 640, 300, 120)) > 3, "the K-lines")

    def log_in(self, account="80010001", password="123456"):
        """Starts the terminal and signs in with a trade account. Agreements and a notice wait for the user after that."""
        self.start()
        login = self.window("交易系统$", 60)
        # The agreements may come while the login window still stands behind them.
        asked = lambda: "协议签署" not in self.windows().values() and any(name.endswith("交易系统") for name in self.windows().values())
        def signed_in():
            self.click(login, 600, 155)
            self.key("ctrl+a")
            self.type(account)
            self.click(login, 550, 196)
            self.key("ctrl+a")
            self.type(password)
            self.click(login, 655, 238)                         # a new code each time: some digits are hard to read
            self.click(login, 530, 238)
            time.sleep(0.3)
            self.type(self.picture_code(login))
            self.click(login, 538, 330)
            end = time.monotonic() + 5
            while asked() and time.monotonic() < end:
                time.sleep(0.1)
            return not asked()
        wait_for(signed_in, "signed in", 60)

    def sign_in(self, account="80010001", password="123456"):
        """The same up to the main window, which is returned."""
        self.log_in(account, password)
        window = self.window(r"交易系统\(v")
        def greeted():                                          # agreements to sign, then a notice to read
            for one, name in self.windows().items():
                if name == "协议签署":
                    self.click(one, 230, 570)
                    self.click(one, 550, 570)
                    time.sleep(0.5)
                if name == "系统通知":
                    self.click(one, 883, 15)
                    time.sleep(0.3)
                    return one not in self.windows()
        wait_for(greeted, "agreements signed, notice read", 60)
        wait_for(lambda: run("xdotool", "getactivewindow").strip() == window, "the main window has the focus")
        return window

    def picture_code(self, login):
        left, top = (int(n) for n in re.findall(r"[XY]=(-?\d+)", run("xdotool", "getwindowgeometry", "--shell", login)))
        width, pixels = 53, self.pixels(left + 629, top + 231, 53, 14)
        def likeness(start, digit):
            rows = [int(DIGITS[digit][i:i + 3], 16) for i in range(0, 42, 3)]
            def at(shift):
                seen = [(1 - sum(pixels[y * width + start + shift + x]) / 765, row >> 10 - x & 1) for y, row in enumerate(rows) for x in range(11)]
                return sum(a * b for a, b in seen) / (sum(a * a for a, _ in seen) * sum(b for _, b in seen) + 1e-9) ** 0.5
            return max(at(shift) for shift in (-1, 0, 1))
        return "".join(max(DIGITS, key=lambda digit: likeness(start, digit)) for start in (2, 12, 23, 33))

    def stop(self, how=signal.SIGTERM, limit=20):
        """Ends the program as the system would; its exit code."""
        self.process.send_signal(how)
        return self.process.wait(limit)

    def window(self, title=".", limit=20):
        """The visible window with that title, once it is there."""
        search = ("xdotool", "search", "--all", "--onlyvisible", "--pid", self.process.pid, "--name", title)
        return wait_for(lambda: run(*search).split(), f"a window named {title}", limit)[-1]

    def windows(self):
        search = ["xdotool", "search", "--onlyvisible", "--pid", str(self.process.pid)]
        found = subprocess.run(search, capture_output=True, text=True)
        while "X Error" in found.stderr:                        # some window went away during the search, which then knows of none
            found = subprocess.run(search, capture_output=True, text=True)
        return {i: run("xdotool", "getwindowname", i).strip() for i in found.stdout.split()}

    def point(self, window, x, y):
        run("xdotool", "mousemove", "--window", window, x, y)

    def click(self, window, x, y, button=1, times=1):
        self.point(window, x, y)
        run("xdotool", *times * ("mousedown", button, "sleep", 0.08, "mouseup", button, "sleep", 0.06))       # as long as a hand's

    def type(self, text):
        run("xdotool", "type", "--delay", 40, text)

    def key(self, *names):
        run("xdotool", "key", "--delay", 40, *names)

    def log(self):
        return "".join(f.read_text() for f in sorted((self.folder / "logs").glob("daily_*.txt")))

    def wait_for_log(self, pattern, limit=20, after=0):
        return wait_for(lambda: re.search(pattern, self.log()[after:]), f"a log line with {pattern}", limit)

    def picture(self, name):
        """Keeps a screenshot for a person to look at."""
        pictures.mkdir(parents=True, exist_ok=True)
        run("scrot", "-o", pictures / f"{name}.png")
        return pictures / f"{name}.png"

    def pixels(self, x, y, width, height):
        """Those of a small part of the screen, row after row."""
        with tempfile.TemporaryDirectory() as folder:
            run("scrot", "-o", "-a", f"{x},{y},{width},{height}", f"{folder}/part.png")
            return read_png(f"{folder}/part.png")

    def colours(self, x, y, width, height):
        """The colours in a small part of the screen."""
        return set(self.pixels(x, y, width, height))

    def has_line(self, colour, *area):
        """Whether a line of that colour runs there: over black, and smooth, it may have it nowhere in full."""
        def is_part(pixel):
            strength = max(pixel) / max(colour)
            return strength > 0.6 and all(abs(is_there - strength * whole) < 12 for is_there, whole in zip(pixel, colour))
        return any(is_part(pixel) for pixel in self.colours(*area))


def read_png(path):
    """Pixels of an 8-bit RGB or RGBA picture, row after row."""
    data, at, header, packed = pathlib.Path(path).read_bytes(), 8, None, b""
    while at < len(data):
        size, kind = struct.unpack(">I4s", data[at:at + 8])
        if kind == b"IHDR":
            header = struct.unpack(">IIBBBBB", data[at + 8:at + 8 + size])
        elif kind == b"IDAT":
            packed += data[at + 8:at + 8 + size]
        at += size + 12
    width, height, _, colour = header[:4]
    step = 4 if colour == 6 else 3
    raw, above, pixels = zlib.decompress(packed), bytearray(width * step), []
    for y in range(height):
        start = y * (width * step + 1)
        kind, row = raw[start], bytearray(raw[start + 1:start + 1 + width * step])
        for i in range(len(row)):
            left, up = row[i - step] if i >= step else 0, above[i]
            corner = above[i - step] if i >= step else 0
            if kind == 1:
                row[i] = (row[i] + left) & 255
            elif kind == 2:
                row[i] = (row[i] + up) & 255
            elif kind == 3:
                row[i] = (row[i] + (left + up) // 2) & 255
            elif kind == 4:
                guess = left + up - corner
                row[i] = (row[i] + min((left, up, corner), key=lambda v: abs(guess - v))) & 255
        above = row
        pixels += [tuple(row[i:i + 3]) for i in range(0, len(row), step)]
    return pixels
