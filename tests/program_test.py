"""The program as a shell and a person at a terminal see it; what its commands answer stands in the transcripts."""

import fcntl
import os
import pathlib
import pty
import signal
import subprocess
import sys
import tempfile
import termios
import time

orve = sys.argv[1]
folder = tempfile.TemporaryDirectory()
os.chdir(folder.name)
os.environ.update(ORVE_HOME=folder.name + "/home", HOME=folder.name, TERM="xterm", LC_ALL="C.UTF-8")

pathlib.Path("notes.dxf").write_text("Ask for the survey.")
for arguments, typed, status, said in [
    ([], "\ufeffLINE 0,0 10,5\n\nSAVEAS a.dxf\nQUIT\n", 0, "Command: LINE 0,0 10,5\nNext point, or Enter: \nCommand: SAVEAS a.dxf\nSaved a.dxf.\n"),
    (["a"], "LIST ALL\n", 0, 'Opened a.dxf.\nCommand: LIST ALL\n#100 LINE "0" (0,0) (10,5)'),
    (["a.dxf"], "LINE 1,1 2,2\n\nU\n", 0, "LINE is undone."),
    (["a.dxf"], "LINE 1,1 2,2", 1, "Changes that were not saved are lost."),
    (["--market", "de", "--build", "260813"], "VERNUM\n", 0, "BUILD 260813"),
    (["a.dxf"], "ERASE\nALL\nSAVE\nQUIT\n", 1, "The input ended within ERASE."),
    (["none.dxf"], "", 1, "No such file or directory: none.dxf"),
    (["notes.dxf"], "SAVE\n", 1, "notes.dxf: Line 1: this is no DXF file"),
    # A script stops where the rest would change the wrong drawing or rely on a file that is not there.
    (["a.dxf"], "OPEN b\nERASE ALL\nSAVE\nQUIT\n", 1, "No such file or directory: b"),
    (["a.dxf"], "LINE 1,1 2,2\n\nOPEN a\n\nSAVE\nQUIT\n", 1, "The changes were not discarded."),
    (["a.dxf"], "SAVEAS none/a\nQUIT\n", 1, "No such file or directory: none/a.dxf"),
    (["a"], "LIST ALL\n", 0, '#100 LINE "0" (0,0) (10,5)\nCommand: \n'),
    (["--market", "FR"], "", 2, "The market is PL, DE or RO."),
    (["--build"], "", 2, "--build needs a value."),
    (["--selftest"], "", 0, " modules have passed."),
    (["--selftest", "orve_none"], "", 1, "There is no module orve_none."),
    (["--selftest", "orve_market"], "", 0, "15 OK, 0 FAIL"),
    # Examples with Polish names fail in other markets, but no row of their tables does.
    (["--market", "DE", "--selftest", "orve_stdlayers_core"], "", 1, "1960 OK / 5 FAIL"),
    (["--market", "RO", "--selftest", "orve_stdlayers_core"], "", 1, "1959 OK / 6 FAIL"),
]:
    done = subprocess.run([orve, *arguments], input=typed, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
    assert done.returncode == status and said in done.stdout, (arguments, done)

# After other failures a script goes on, and tells of them at its end, wherever they were.
os.environ["https_proxy"] = "http://127.0.0.1:9"  # where nobody answers
pathlib.Path("damaged.xlsx").write_bytes(b"PK\3\4")
failing = [
    "LIEN 0,0 10,5",
    "LINE 0;0 10,5",
    "LAYER Make a/b",
    "LTSCALE 0",
    "LIST 500,500",
    "ERASE G walls",
    "-LINETYPE dotty",
    "ORVE_XYZ damaged.xlsx",
    "ORVE_XYZ none.csv",
    "ORVE_WZP none.xlsx",
    "ORVE_WMS Ortofoto 7501230,5789440 7501330,5789540",
]
for place, line in enumerate(failing):
    script = ["LINE 0,0 10,5\n"] * len(failing)
    script[place] = line + "\n"
    done = subprocess.run([orve, "--market", "PL"], input="\n".join(script) + "\nQUIT Y\n", capture_output=True, text=True)
    assert (done.returncode, done.stderr) == (1, f"Something failed in:\n  {line}\n"), (line, done)

# A script that saves a drawing just when somebody else does notices that they were faster.
with open("a.dxf", "a") as theirs:
    fcntl.lockf(theirs, fcntl.LOCK_EX)
    late = subprocess.Popen([orve, "a"], stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)
    late.stdin.write("LINE 1,1 2,2\n\nSAVE\n")
    late.stdin.close()
    said = ""
    while not said.endswith("Command: SAVE") and (letter := late.stdout.read(1)):
        said += letter
    theirs.write("999\nTheirs\n")
assert late.wait() == 1, late.stdout.read()

# It need not wait for whoever runs it, as in "flock a.dxf orve a".
with open("a.dxf") as ours:
    fcntl.flock(ours, fcntl.LOCK_EX)
    subprocess.run([orve, "a"], input=b"SAVE\n", stdout=subprocess.DEVNULL, timeout=9, check=True)

# Who keeps a record with "| tee" is no script: a mistyped name does not end the session.
keys, keyboard = pty.openpty()
os.write(keys, b"OPEN none\nLIST ALL\nQUIT\n")
done = subprocess.run([orve, "a"], stdin=keyboard, stdout=subprocess.PIPE, text=True)
assert done.returncode == 0 and '#100 LINE "0" (0,0) (10,5)' in done.stdout, done

# Each command says what it does: it has a row in the README.
commands = subprocess.run([orve], input="HELP\n", stdout=subprocess.PIPE, text=True).stdout.splitlines()[1:-1]
assert all(len(line.partition(" (also ")[0].split()) > 1 for line in commands), commands


def start(*arguments):
    """Starts Orve at a terminal of its own; gives what is shown before the first prompt."""
    global process, terminal, shown
    process, terminal = pty.fork()
    if process == 0:
        os.execv(orve, [orve, *arguments])
    shown = b""
    return until("Command: ")


def until(text):
    global shown
    while text.encode() not in shown:
        shown += os.read(terminal, 1000)
    before, _, shown = shown.partition(text.encode())
    return before.decode()


def ended():
    return os.waitstatus_to_exitcode(os.waitpid(process, 0)[1])


def layers():
    """Makes the layers of everyday practice; gives the market's word for them."""
    os.write(terminal, b"ORVE_WSS\rQUIT Y\r")
    until(" Short] ")
    word = until(":").split()[1]
    assert ended() == 0
    return word


# The market that a person chooses stays, that of a script does not. Settings that cannot be stored keep nobody from
# working in the market that is wanted.
start("--market", "DE")
assert layers() == "Ebenen"
subprocess.run([orve, "--market", "RO"], input="", stdout=subprocess.PIPE, check=True)
start()
assert layers() == "Ebenen"
os.environ["ORVE_HOME"] = "a.dxf/none"
assert "The market holds for this run only" in start("--market", "RO")
assert layers() == "straturi"
os.environ["ORVE_HOME"] = folder.name + "/home"

# History, a letter outside ASCII taken back, Ctrl-C, F8, Escape, Ctrl-D as QUIT, which asks, as LIST does before it
# floods the screen.
start()
for keys, answer in [
    ("LINE " + " ".join(f"{x},0" for x in range(202)) + "\r", "Next point, or Enter: "),
    ("\r", "Command: "),
    ("LIST ALL\r", "List all 201 objects? [Yes/No] <No>: "),
    ("\r", "Command: "),
    ("LAYER Make Łą\x7fka\r", '"Łka" color=7 current'),
    ("LINE\r", "First point: "),
    ("0,0\r", "Next point, or Enter: "),
    (signal.SIGINT, "Command: "),
    ("LINE 0,0\r", "Next point, or Enter: "),
    (signal.SIGTSTP, "Next point, or Enter: "),
    ("\x03", "Command: "),
    ("SAVEAS a\r", "a.dxf exists. Replace it? [Yes/No] <No>: "),
    ("\r", "Command: "),
    ("\x1b[19~LINE\r", "First point: "),
    ("\x1b", "Command: "),
    ("\x10" * 5 + "\r", '"Łka" color=7 current'),
    ("\x04", "Discard the changes? [Yes/No] <No>: "),
    ("\x04", "Command: "),
    ("QUIT Y\r", "QUIT Y"),
]:
    # Until the line is being edited, the terminal itself would take Ctrl-C and Ctrl-D.
    while termios.tcgetattr(terminal)[3] & termios.ICANON:
        time.sleep(0.001)
    if isinstance(keys, str):
        os.write(terminal, keys.encode())
    else:
        os.kill(process, keys)  # of a session of its own, which is not stopped by SIGTSTP
    until(answer)
assert ended() == 0

# Ctrl-C also ends the wait for a pipe into which nobody writes.
os.mkfifo("pipe")
start()
os.write(terminal, b"OPEN pipe\r")
until("OPEN pipe")
time.sleep(0.1)  # until it waits
os.write(terminal, b"\x03")
until("Interrupted system call: pipe")
os.close(terminal)
assert ended() == 0

# A terminal that goes away, or a shutdown, costs no drawing: the next start tells where it lies, and no other.
for end in [lambda: os.close(terminal), lambda: os.kill(process, signal.SIGTERM)]:
    assert "lies in" not in start()
    os.write(terminal, b"LINE 0,0 10,5\r")
    until("Next point, or Enter: ")
    time.sleep(0.1)  # until it waits for a key
    end()
    assert ended() == 1
    kept = start().partition("It lies in\r\n")[2].partition("\r\n")[0]
    assert os.stat(kept).st_mode & 0o077 == 0  # others may not have been able to read the drawing
    os.write(terminal, f"OPEN {kept}\rLIST ALL\r".encode())
    until('#100 LINE "0" (0,0) (10,5)')
    os.close(terminal)
    assert ended() == 0
