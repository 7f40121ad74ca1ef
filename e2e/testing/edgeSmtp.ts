import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { createInterface } from 'node:readline';

/** A minimal SMTP server on this machine that records the messages it receives. */
export async function startSmtpServer() {
  const messages: string[] = [];
  const server = createServer((socket) => {
    let message: string | undefined;
    const reply = (line: string) => socket.write(`${line}\r\n`);
    reply('220 ready');
    createInterface({ input: socket, crlfDelay: Number.POSITIVE_INFINITY })
      .on('error', () => socket.destroy())
      .on('line', (line) => {
        if (message === undefined) {
          if (line === 'DATA') message = '';
          reply(line === 'DATA' ? '354 send the message' : '250 ok');
        } else if (line === '.') {
          messages.push(message);
          message = undefined;
          reply('250 accepted');
        } else {
          message += `${line}\n`;
        }
      });
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  // A host name, like a real deployment's: the worker must connect to it without resolving it first.
  return { url: `smtp://localhost:${(server.address() as AddressInfo).port}`, messages, stop: () => void server.close() };
}
