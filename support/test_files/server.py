# A server that misbehaves as its paths say. It prints its port, and ends when it is asked for "/end", or after two
# minutes. Its argument is a file with a certificate and its key.
import os, signal, socket, ssl, struct, sys, threading, time

signal.alarm(120)
listener = socket.create_server(("127.0.0.1", 0))
port = listener.getsockname()[1]
tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
tls.load_cert_chain(sys.argv[1])
print(port, flush=True)


def reply(status, headers, body=b""):
    return f"HTTP/1.1 {status}\r\n{headers}Connection: close\r\n\r\n".encode() + body


def answer(connection):
    if connection.recv(1, socket.MSG_PEEK) == b"\x16":  # the first byte of a TLS greeting
        connection = tls.wrap_socket(connection, server_side=True)
    request = connection.recv(9999)
    path = request.split()[1].decode() if request else ""
    if path == "/end":
        os._exit(0)
    elif path == "/hello":
        connection.sendall(reply("200 OK", "Content-Length: 5\r\n", b"hello"))
    elif path == "/headers":
        connection.sendall(reply("200 OK", "", request))
    elif path == "/reset":
        connection.setsockopt(socket.SOL_SOCKET, socket.SO_LINGER, struct.pack("ii", 1, 0))
    elif path == "/cut":
        connection.sendall(reply("200 OK", "Content-Length: 99\r\n", b"half"))
    elif path == "/silent":
        connection.recv(1)
    elif path == "/stuck":
        connection.sendall(reply("200 OK", "Content-Length: 99\r\n", b"half"))
        connection.recv(1)
    elif path == "/busy":
        connection.sendall(reply("503 Service Unavailable", ""))
    elif path == "/moved":
        connection.sendall(reply("302 Found", "Location: /hello\r\n", b"It has moved."))
    elif path == "/elsewhere":
        connection.sendall(reply("302 Found", f"Location: http://127.0.0.1:{port}/hello\r\nContent-Length: 0\r\n"))
    elif path == "/file":
        connection.sendall(reply("302 Found", "Location: file:///etc/passwd\r\n"))
    elif path == "/round":
        connection.sendall(reply("302 Found", "Location: /round\r\n"))
    elif path == "/slow":
        connection.sendall(reply("200 OK", ""))
        for _ in range(30):
            connection.sendall(b".")
            time.sleep(0.1)
    elif path == "/endless":
        connection.sendall(reply("200 OK", ""))
        while True:
            connection.sendall(bytes(65536))
    connection.close()


def serve(connection):
    try:
        answer(connection)
    except OSError:
        pass  # the client hung up


while True:
    threading.Thread(target=serve, args=(listener.accept()[0],), daemon=True).start()
