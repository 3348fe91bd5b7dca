"""The user's files survive an end at any moment and a disk that takes no more. KILLS=1000 for the long form."""
import os, random, resource, signal, subprocess, time
from terminal import Terminal

FILES = "settings", "archive", "users", "formulas"


def saver(terminal, file, limit=None):
    def full():
        signal.signal(signal.SIGXFSZ, signal.SIG_IGN)
        resource.setrlimit(resource.RLIMIT_FSIZE, (limit, limit))
    return subprocess.Popen([os.environ["SAVER"], file], cwd=terminal.folder, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL,
                            text=True, preexec_fn=full if limit else None)


with Terminal() as terminal:
    chance = random.Random(int(os.environ.get("SEED", time.time())))
    ends = int(os.environ.get("KILLS", 200)) // len(FILES)
    for file in FILES:
        for number in range(ends):
            process = saver(terminal, file)
            line = process.stdout.readline()
            assert line == "saving\n", f"{file}, end {number}: nothing whole was left ({process.wait()})"
            time.sleep(chance.random() * 0.008)
            process.kill()
            process.wait()
        # No room for a whole new file: what was there stays.
        process = saver(terminal, file, limit=40)
        time.sleep(0.4)
        process.kill()
        process.wait()
        process = saver(terminal, file)
        assert process.stdout.readline() == "saving\n", f"{file}: lost on a full disk"
        process.kill()
        process.wait()
        print(file, "survived", ends, "ends and a full disk")
    terminal.start()
    terminal.window(r"交易系统\(v")
    assert terminal.stop() == 0
