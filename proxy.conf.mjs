const target = `http://127.0.0.1:${process.env.PORT}`;

export default { '/tarvo': { target }, '/api': { target }, '/socket.io': { target, ws: true } };
