"""A web server of the tests' own, and menu entries of the terminal that lead to its pages."""
import contextlib, http.server, json, threading, urllib.parse
from terminal import run

NEWS, FEEDBACK = (157, 45), (112, 45)           # the menu entries whose pages are web pages here


def web_page(terminal, name, address):
    file = terminal.folder / "Page" / name
    file.unlink(missing_ok=True)                # a hard link to the built one
    file.write_text(json.dumps({"CONTENTNAME": "WebBrowser", "Archive": {"mainModule": True, "url": address}}))


def browsers(terminal):
    return [int(line.split()[0]) for line in run("pgrep", "-af", "ZP_Browser").splitlines() if str(terminal.folder) in line]


def engine(terminal, name):
    """The engine's processes of that name, of all browsers."""
    return set(run("pgrep", "-g", ",".join(map(str, browsers(terminal))), name).split())


class Site(http.server.BaseHTTPRequestHandler):
    """Pages by path. Their scripts tell what they see: fetch ('/found?' + encodeURIComponent (text))."""
    pages, found = {}, []

    def do_GET(self):
        path, _, query = self.path.partition("?")
        if path == "/found":
            self.found.append(urllib.parse.unquote(query))
        with contextlib.suppress(ConnectionError):              # a page that has gone, a file that is refused
            self.answer(path)

    def answer(self, path):
        self.send_response(200)
        self.send_header("Content-Type", "text/javascript" if path.endswith(".js") else "text/html; charset=utf-8")
        self.end_headers()
        self.wfile.write(self.pages.get(path, "x").encode())

    def log_message(self, *_):
        pass


@contextlib.contextmanager
def serve(site):
    """Its port. As "localhost" and as "127.0.0.1" it is two sites to the engine."""
    with http.server.ThreadingHTTPServer(("127.0.0.1", 0), site) as server:
        threading.Thread(target=server.serve_forever, daemon=True).start()
        yield server.server_port
        server.shutdown()
