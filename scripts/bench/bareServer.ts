// The baseline: returns the body of the last PUT to every other request, so it measures HTTP and the client alone.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';

let bytes: Buffer = Buffer.alloc(0);

const server = createServer(async (request, response) => {
  if (request.method === 'PUT') bytes = await buffer(request);
  response.setHeader('Content-Type', 'application/json').end(bytes);
});
server.listen(0, '127.0.0.1', () => console.log(`Running on http://127.0.0.1:${(server.address() as AddressInfo).port}`));
