"""Updates with the real programs and a real server: one that works, those that must not change anything, one that was ended midway."""
import base64, contextlib, fcntl, http.server, json, os, pathlib, re, shutil, signal, struct, subprocess, tempfile, threading, time, urllib.parse, zipfile
from terminal import Terminal, built, pictures, repeat, run, wait_for

released = threading.Event()
work = pathlib.Path(tempfile.mkdtemp(prefix="updates-", dir=built.parent))     # hard links need one file system


class Server(http.server.SimpleHTTPRequestHandler):
    protocol_version = "HTTP/1.0"

    def __init__(self, *arguments):
        super().__init__(*arguments, directory=work / "served")

    def do_GET(self):
        if "held" in self.path:
            released.wait()
        if "endless" in self.path:
            self.send_response(200)
            self.end_headers()
            with contextlib.suppress(OSError):
                while True:
                    self.wfile.write(bytes(1 << 20))
            return
        super().do_GET()

    def send_header(self, name, value):
        if not (name == "Content-Length" and "without-length" in self.path):
            super().send_header(name, value)

    def log_message(self, *_):
        pass


def sign(path, key="key"):
    secret = work / f"{key}.pem"
    if not secret.exists():
        subprocess.run(["openssl", "genpkey", "-algorithm", "ed25519", "-out", secret], check=True)
    subprocess.run(["openssl", "pkeyutl", "-sign", "-rawin", "-inkey", secret, "-in", path, "-out", f"{path}.sig"], check=True)
    public = subprocess.run(["openssl", "pkey", "-in", secret, "-pubout", "-outform", "DER"], capture_output=True, check=True).stdout
    return base64.b64encode(public[-32:]).decode()


def package(name, files, key="key", method=zipfile.ZIP_DEFLATED):
    path = work / "served" / name
    with zipfile.ZipFile(path, "w", method) as archive:
        for file, content in files.items():
            archive.writestr(file, content)
    return sign(path, key)


def tree(folder):
    """Mode and content of every file but the logs."""
    return {str(p.relative_to(folder)): (p.stat().st_mode, p.read_bytes() if p.is_file() else None)
            for p in sorted(folder.rglob("*")) if "logs" not in p.relative_to(folder).parts}


def processes(folder):
    found = []
    for entry in pathlib.Path("/proc").glob("[0-9]*/exe"):
        try:
            if str(folder) in os.readlink(entry):
                found.append(int(entry.parent.name))
        except OSError:
            pass
    return found


class Updater:
    """The real upgrade program beside a client that is a script; this test speaks for the client."""

    def __init__(self, name, address, key, command=struct.pack("<i", 108)):
        self.folder = work / name / "program"
        for file in "Upgrade", "res/logo.png", "res/popup_icon_warning_red.png", "res/fonts/regular.otf", "res/fonts/bold.otf", "res/fonts/mono.otf":
            (self.folder / file).parent.mkdir(parents=True, exist_ok=True)
            os.link(built / file, self.folder / file)
        for file, text in {"Vorantis": "#!/bin/sh\necho old >> started\n", "libqntd.so": "old", "UserCustom/config": "{}", "cef_cache/lx_storage.bin": "kept",
                           "cef_cache/cookies": "kept", "cef_cache/page": "old", "upgrade/config": json.dumps({"upgradeKey": key}),
                           "upgrade/version": "1.1.1.102\n"}.items():
            (self.folder / file).parent.mkdir(exist_ok=True)
            (self.folder / file).write_text(text)
        (self.folder / "Vorantis").chmod(0o755)
        self.before = tree(self.folder)
        pipe = work / name / "pipe"
        fields = [pipe, self.folder / "Vorantis", urllib.parse.quote(address, ":/"), "$(touch /tmp/x)＆", "1.1.1.104", "2", "Vorantis.exe,ZP_Browser.exe"]
        full = ["prlimit", "--fsize=1000000"] if "full" in name else []        # like a full disk: one write is cut short, the next one fails
        self.process = subprocess.Popen([*full, self.folder / "Upgrade", "?".join(map(str, fields))], cwd="/", restore_signals=not full,
                                        env=os.environ | ({"LD_PRELOAD": os.environ["NO_LOCKS"]} if "locks" in name else {}))
        wait_for(lambda: all(pathlib.Path(f"{pipe}_{end}").exists() for end in ("in", "out")), "the pipes")
        self.answers = os.open(f"{pipe}_out", os.O_RDWR)
        with open(f"{pipe}_in", "wb") as out:
            out.write(struct.pack("<II", 0xF2B49E2C, len(command)) + command)

    def log(self):
        return "".join(p.read_text() for p in (self.folder / "logs").glob("*.txt"))

    def click(self, x, y):
        """Into each of its windows; a negative x counts from the right."""
        for window in run("xdotool", "search", "--onlyvisible", "--pid", self.process.pid).split():
            if width := re.search(r"WIDTH=(\d+)", run("xdotool", "getwindowgeometry", "--shell", window)):       # it may just have gone
                run("xdotool", "windowactivate", window, "windowraise", window, "sleep", 0.1, "mousemove", "--window", window, x % int(width[1]), y, "click", 1)

    def finish(self, line):
        """Waits for the last dialog, closes it and the program with it."""
        wait_for(lambda: line in self.log(), f"{line} in {self.folder}", 40)
        def closed():                           # by its own button: the keys may be with the dialog of another one
            self.click(-15, 15)
            return self.process.poll() is not None
        wait_for(closed, "the upgrade program ends")


def only_whole_and_signed_packages(port):
    good = {"Vorantis": "#!/bin/sh\necho new >> started\n", "libqntd.so": "new", "Page/new.json": "{}", "UserCustom/config": "overwritten",
            "upgrade/config": '{"upgradeKey": ""}', "upgrade/version": "1.1.1.104"}
    (work / "served").mkdir()
    key = package("good.zip", good)
    for name in "without-length", "without-locks":
        for end in "zip", "zip.sig":
            shutil.copy(work / f"served/good.{end}", work / f"served/{name}.{end}")
    package("outside.zip", good | {"../x": "x"})
    package("foreign.zip", good, "another key")
    package("old.zip", good | {"upgrade/version": "1.1.1.101"})
    package("same.zip", good | {"upgrade/version": "1.1.1.102"})
    package("lower.zip", good | {"upgrade/version": "1.1.1.103"})
    package("without-terminal.zip", {file: text for file, text in good.items() if file != "Vorantis"})
    package("nameless.zip", {file: text for file, text in good.items() if file != "upgrade/version"})
    shutil.copy(work / "served/good.zip", work / "served/unsigned.zip")
    (work / "served/cut.zip").write_bytes((work / "served/good.zip").read_bytes()[:200])
    shutil.copy(work / "served/good.zip.sig", work / "served/cut.zip.sig")

    ends = {"good": "delete backup, zip", "without-length": "delete backup, zip", "without-locks": "delete backup, zip",
            "missing": "fail : download zip file", "cut": "is not signed", "foreign": "is not signed", "unsigned": "is not signed", "outside": "unzip error : ../x",
            "old": "is older than the program", "same": "is not the update", "lower": "is not the update", "without-terminal": "is not the update",
            "nameless": "or names no version", "endless": "fail : download zip file", "endless-full": "fail : download zip file"}
    told = {"missing": "下载中断", "cut": "签名无效", "old": "升级包版本不符", "endless-full": "磁盘已满"}
    updaters = {name: Updater(name, f"http://127.0.0.1:{port}/{name}.zip", key) for name in ends}
    for name, updater in updaters.items():
        assert os.read(updater.answers, 12) == struct.pack("<III", 0xF2B49E2C, 4, 106)
        updater.finish(ends[name])
        assert f"升级失败：{told.get(name, '')}" in updater.log() or ends[name].startswith("delete"), name
        after = tree(updater.folder)
        if ends[name].startswith("delete"):
            wait_for(lambda: (updater.folder / "started").exists(), "the client is started again")
            assert (updater.folder / "started").read_text() == "new\n"
            expected = dict(updater.before)
            for file in "Vorantis", "libqntd.so", "upgrade/version":
                expected[file] = (expected[file][0], good[file].encode())
            del expected["cef_cache/page"]
            after = tree(updater.folder)
            assert {f: after.pop(f)[1] for f in ("Page", "Page/new.json", "started")} == {"Page": None, "Page/new.json": b"{}", "started": b"new\n"}
            assert after == expected, name
        else:
            assert after == updater.before, name
        assert [p.name for p in updater.folder.parent.iterdir()] == ["program"], name
    return key


def a_repair_clears_folders_of_the_program_only(key):
    wanted = json.dumps({"clear_dirs": ["res/old", "UserCustom", "..", ""], "update_file_zip": "local.zip"}).encode()
    (work / "repair/program/res/old/deeper").mkdir(parents=True)
    for file in "local.zip", "local.zip.sig":
        shutil.copy(work / "served" / file.replace("local", "good"), work / "repair" / file)
    updater = Updater("repair", "", key, struct.pack("<ii", 110, len(wanted)) + wanted)
    wait_for(lambda: updater.process.poll() is not None, "the end, without a dialog", 40)
    wait_for(lambda: (updater.folder / "started").exists(), "the client is started again")
    after = tree(updater.folder)
    assert "res/old" not in after and after["libqntd.so"][1] == b"new" and after["UserCustom/config"] == updater.before["UserCustom/config"]
    assert [p.name for p in updater.folder.parent.iterdir()] == ["program"]


def a_client_started_meanwhile_ends_only_when_its_user_agrees(port, key):
    for end in "zip", "zip.sig":
        shutil.copy(work / f"served/good.{end}", work / f"served/held.{end}")
    used = subprocess.Popen(["xev"], stdout=subprocess.DEVNULL)
    focused = lambda: run("xdotool", "getwindowfocus", "getwindowname").strip()
    for agrees in False, True:
        updater = Updater(f"agrees {agrees}", f"http://127.0.0.1:{port}/held.zip", key)
        os.read(updater.answers, 12)                            # the old one has to end; the user starts it again
        (updater.folder / "Vorantis").unlink()
        shutil.copy("/bin/sleep", updater.folder / "Vorantis")
        client = subprocess.Popen([updater.folder / "Vorantis", "1000"])
        def typing():                           # elsewhere
            run("xdotool", "search", "--name", "^Event Tester$", "windowactivate")
            return focused() == "Event Tester"
        wait_for(typing, "another window has the keys")
        released.set()
        wait_for(lambda: "its user is asked" in updater.log(), "the question", 40)
        time.sleep(0.5)
        run("scrot", "-o", pictures / "update-question.png")
        assert focused() == "Event Tester"
        assert client.poll() is None
        def answered():
            updater.click(416, 164)
            return "delete backup, zip" in updater.log()
        if agrees:
            wait_for(answered, "the update")
        updater.finish("delete backup, zip" if agrees else "its user is asked")
        assert (client.poll() is not None) == agrees
        assert (updater.folder / "libqntd.so").read_text() == ("new" if agrees else "old")
        client.kill()
        released.clear()
    used.kill()


def one_update_at_a_time(port, key):
    (work / "taken/program").mkdir(parents=True)
    folder = os.open(work / "taken/program", os.O_RDONLY)
    fcntl.flock(folder, fcntl.LOCK_EX)
    updater = Updater("taken", f"http://127.0.0.1:{port}/good.zip", key)
    wait_for(lambda: updater.process.poll() is not None, "the end, without a dialog", 40)
    assert "another update is at work" in updater.log()
    assert tree(updater.folder) == updater.before
    os.close(folder)


def the_next_start_finishes_what_was_ended():
    folder = work / "half"
    for file, text in {".update/new/Vorantis": "#!/bin/sh\ncat libqntd.so\n", ".update/new/libqntd.so": "new", ".update/old/Vorantis": "old", "libqntd.so": "old"}.items():
        (folder / file).parent.mkdir(parents=True, exist_ok=True)
        (folder / file).write_text(text)
    (folder / ".update/new/Vorantis").chmod(0o755)
    shutil.copy(built / "Upgrade", folder / "Vorantis")         # it stands in for the client while files move
    assert run(folder / "Vorantis") == "new"
    assert sorted(p.name for p in folder.iterdir()) == ["Vorantis", "libqntd.so"]


def offer(kind, address=""):
    return json.dumps({"code": 0, "data": {"version_low": "1.0.0.0", "sjb": {"version": "1.1.1.9903", "upgradeType": str(kind),
                      "upgradeUrl": address, "upgradeInstruction": "修复问题?$改进性能 & $(x)"}}})


def offered_in(terminal):
    login = terminal.window("交易系统$", 60)
    def offered():
        if login in terminal.windows():                         # the offer waits until the mouse rests
            terminal.click(login, 538, 373)
        time.sleep(0.3)
        return "检查更新" in terminal.windows().values()
    wait_for(offered, "the offer", 40)
    time.sleep(0.3)
    return terminal.window("^检查更新$")


def closing_a_required_offer_ends_the_terminal():
    with Terminal(upgrade=offer(3)) as terminal:
        terminal.start()
        terminal.click(offered_in(terminal), 465, 15)
        assert terminal.process.wait(10) == 0


def the_terminal_updates_itself(port, key):
    shipped = {str(p.relative_to(built)): p.read_bytes() for p in built.rglob("*") if p.is_file() and not {"UserCustom", "logs"} & set(p.parts)}
    package("terminal.zip", shipped | {"Vorantis": shipped["Vorantis"] + b"new", "Page/new.json": "{}", "upgrade/version": "1.1.1.9903",
                                       "upgrade/config": json.dumps({"upgradeKey": key})}, method=zipfile.ZIP_STORED)
    with Terminal(upgrade=offer(2, f"http://127.0.0.1:{port}/terminal.zip?a=1&b=$(x)")) as terminal:
        try:
            config = terminal.folder / "upgrade/config"
            config.unlink()
            config.write_text(json.dumps({"upgradeKey": key}))
            main = terminal.sign_in()
            window = terminal.window("^检查更新$")
            terminal.picture("update-offer")
            terminal.click(main, 200, 18)                       # a strategy is begun
            repeat(lambda: terminal.click(main, 148, 50), lambda: "page createStrategy.json" in terminal.log(), "the builder")
            repeat(lambda: terminal.click(main, 529, 269), lambda: len(terminal.colours(800, 155, 100, 30)) > 3, "a condition")
            terminal.click(window, 416, 164)
            question = terminal.window("^退出程序$")
            assert terminal.process.poll() is None
            terminal.click(question, 150, 274)
            assert terminal.process.wait(30) == 0
            log = lambda: "".join(p.read_text() for p in (terminal.folder / "logs").glob("????-??-??.txt"))
            wait_for(lambda: "delete backup, zip" in log(), "the update", 60)
            assert "client exit success by cmd" in log()
            done = wait_for(lambda: run("xdotool", "search", "--onlyvisible", "--name", "^软件升级$").split(), "the last dialog")[-1]
            time.sleep(0.3)
            terminal.picture("update-done")
            run("xdotool", "windowactivate", done, "sleep", 0.3, "key", "Return")
            wait_for(lambda: run("xdotool", "search", "--onlyvisible", "--name", "交易系统").split(), "the terminal is there again", 60)
            assert (terminal.folder / "Vorantis").read_bytes().endswith(b"new")
            assert not (terminal.folder.parent / f".{terminal.folder.name}.update").exists()
            assert json.loads(config.read_text()) == {"upgradeKey": key}
        finally:
            for process in processes(terminal.folder):
                os.kill(process, signal.SIGKILL)


server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Server)
threading.Thread(target=server.serve_forever, daemon=True).start()
try:
    key = only_whole_and_signed_packages(server.server_port)
    a_repair_clears_folders_of_the_program_only(key)
    one_update_at_a_time(server.server_port, key)
    a_client_started_meanwhile_ends_only_when_its_user_agrees(server.server_port, key)
    the_next_start_finishes_what_was_ended()
    closing_a_required_offer_ends_the_terminal()
    the_terminal_updates_itself(server.server_port, key)
finally:
    for process in processes(work):
        os.kill(process, signal.SIGKILL)
    shutil.rmtree(work, ignore_errors=True)
