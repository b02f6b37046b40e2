#!/usr/bin/python3
"""The game as people meet it: its program in a window, with sound, on a computer that speaks German, into a run and home.

    tests/front_door.py KRELL DRIVE

`drive` takes the same way beforehand, in German. It tells where the buttons stand and what they look like; then each has to
be seen in the window, and is clicked. So nothing here has to follow when a page changes, unless the way itself does."""
import json
import os
import shutil
import signal
import subprocess
import sys
import tempfile
import time
from pathlib import Path

try:
    import cairo
except ImportError:
    cairo = None

WAY = ["Landing/Content/Play", "Ingame hud/Content/Pause", "Pause/Content/Panel/Quit",
       "Results/Content/Column/Buttons/Button_okay"]
WIDTH, HEIGHT = 540, 960  # the window's own wish, where the screen has room for it and 60 more
SCREEN_HEIGHT = HEIGHT + 60
PATCH = 20, 12  # what is compared of a button: so far to each side of its middle
SKIPPED = 77
end = time.monotonic() + 55


def wait_until(condition, complaint):
    while not condition():
        if time.monotonic() > end:
            sys.exit(complaint)
        time.sleep(0.05)


def patch(pixels, start, row, x, y):
    """The colours round a place, y downwards, from rows of four bytes a pixel."""
    across, down = PATCH
    rows = (pixels[start + line * row + (x - across) * 4:start + line * row + (x + across) * 4]
            for line in range(y - down, y + down))
    return [value for line in rows for place, value in enumerate(line) if place % 4 < 3]


def looks_of_buttons(drive, folder):
    """Where each button of the way stands in the window, and its looks."""
    game = subprocess.Popen([drive, "--folder", folder / "drive", "--device", "language=de", "--device", "region=DE"],
                            stdin=subprocess.PIPE, stdout=subprocess.PIPE, text=True)

    def tell(command):
        print(command, file=game.stdin, flush=True)
        answer = json.loads(game.stdout.readline())
        if not answer["ok"]:
            sys.exit(f"{command}: {answer['error']}")
        return answer["result"]

    buttons = []
    for button in WAY:
        tell(f"until object {button} within 20")
        tell("seconds 2")
        tell(f"picture {folder / 'button.png'} {WIDTH}x{HEIGHT}")
        x, y = next(widget["place"] for widget in tell("screen")["widgets"] if widget["path"] == button)
        picture = cairo.ImageSurface.create_from_png(str(folder / "button.png"))
        buttons.append((x, HEIGHT - y, patch(bytes(picture.get_data()), 0, picture.get_stride(), x, HEIGHT - y)))
        tell(f"press {button}")
    game.communicate("quit\n")
    return buttons


class Display:
    """An X server without a screen. What it shows is read from its memory."""

    def __init__(self, folder):
        read, write = os.pipe()
        self.server = subprocess.Popen(["Xvfb", "-displayfd", str(write), "-fbdir", folder, "-screen", "0",
                                        f"{WIDTH}x{SCREEN_HEIGHT}x24"], pass_fds=[write], stderr=subprocess.DEVNULL)
        os.close(write)
        with os.fdopen(read) as number:
            self.environment = {**os.environ, "DISPLAY": f":{number.readline().strip()}"}
        self.memory = folder / "Xvfb_screen0"

    def shows(self, button):
        x, y, looks = button
        dump = self.memory.read_bytes()  # an X window dump: numbers of four bytes, then colours of twelve, then the pixels
        size, row, colours = (int.from_bytes(dump[place * 4:place * 4 + 4], "big") for place in (0, 12, 19))
        seen = patch(dump, size + colours * 12, row, x, y + (SCREEN_HEIGHT - HEIGHT) // 2)
        return sum(abs(a - b) for a, b in zip(seen, looks)) < 15 * len(looks)

    def click(self, button):
        x, y, _ = button
        subprocess.run(["xdotool", "mousemove", str(x), str(y + (SCREEN_HEIGHT - HEIGHT) // 2), "click", "1"],
                       env=self.environment, check=True)


def play(krell, folder, buttons, display):
    sound = folder / "sound"
    game = subprocess.Popen([krell, "--folder", folder / "krell"], env={
        **display.environment, "LANG": "de_DE.UTF-8", "LANGUAGE": "", "SDL_VIDEODRIVER": "x11",
        "SDL_AUDIODRIVER": "disk", "SDL_DISKAUDIOFILE": str(sound)})  # the loudspeaker is a file
    try:
        clicked = 0

        def has_come(number):
            nonlocal clicked
            if game.poll() is not None:
                sys.exit(f"The game ended by itself with {game.returncode}")
            if display.shows(buttons[number % len(WAY)]):
                return True
            # A page that is still opening hears no click.
            if number and time.monotonic() - clicked > 2 and display.shows(buttons[number - 1]):
                display.click(buttons[number - 1])
                clicked = time.monotonic()
            return False

        for number, name in enumerate([*WAY, WAY[0]]):
            wait_until(lambda: has_come(number), f"{name}, as it looks in German, didn't come")
        if not sound.exists() or not any(sound.read_bytes()):
            sys.exit("Nothing was to be heard")
        game.send_signal(signal.SIGTERM)
        if game.wait(max(1, end - time.monotonic())):
            sys.exit(f"The game ended with {game.returncode}")
    finally:
        game.kill()
        game.wait()


def main():
    missing = [program for program in ("Xvfb", "xdotool") if not shutil.which(program)]
    missing += [] if cairo else ["python3-cairo"]
    if missing:
        print("Skipped: there is no", " and no ".join(missing))
        return SKIPPED
    signal.signal(signal.SIGTERM, lambda *_: sys.exit("Ended from outside"))  # and takes along what it has started
    with tempfile.TemporaryDirectory() as name:
        folder = Path(name)
        buttons = looks_of_buttons(sys.argv[2], folder)
        display = Display(folder)
        try:
            play(sys.argv[1], folder, buttons, display)
        finally:
            display.server.terminate()
            display.server.wait()
    return 0


if __name__ == "__main__":
    sys.exit(main())
