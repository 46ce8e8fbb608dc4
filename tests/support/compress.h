#pragma once

namespace Server {
struct HttpAnswer;
}

// Compresses an answer, as some web servers do without being asked.
void Compress(Server::HttpAnswer& answer);
