"""The user's files survive an end at any moment and a disk that takes no more. KILLS=1000 for the long form."""
import os, random, subprocess, time
from concurrent.futures import ThreadPoolExecutor
from terminal import Terminal

FILES = "settings", "archive", "users", "formulas"
FULL = "trap '' XFSZ; exec prlimit --fsize=40 \"$0\" \"$1\""       # no room for a whole new file


def saver(terminal, file, full=False):
    command = [os.environ["SAVER"], file]
    return subprocess.Popen(["/bin/bash", "-c", FULL, *command] if full else command, cwd=terminal.folder,
                            stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)


def survives(terminal, file, ends, chance):
    for number in range(ends):
        process = saver(terminal, file)
        line = process.stdout.readline()
        assert line == "saving\n", f"{file}, end {number}: nothing whole was left ({process.wait()})"
        time.sleep(chance.random() * 0.008)
        process.kill()
        process.wait()
    # What was there stays.
    process = saver(terminal, file, full=True)
    time.sleep(0.4)
    process.kill()
    process.wait()
    process = saver(terminal, file)
    assert process.stdout.readline() == "saving\n", f"{file}: lost on a full disk"
    process.kill()
    process.wait()
    return f"{file} survived {ends} ends and a full disk"


with Terminal(stocks=50) as terminal:
    seed = int(os.environ.get("SEED", time.time()))
    ends = int(os.environ.get("KILLS", 200)) // len(FILES)
    with ThreadPoolExecutor(len(FILES)) as all_at_once:
        for line in all_at_once.map(lambda file: survives(terminal, file, ends, random.Random(f"{seed} {file}")), FILES):
            print(line)
    terminal.start()
    terminal.window(r"交易系统\(v")
    assert terminal.stop() == 0
