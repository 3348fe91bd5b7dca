#pragma once

// A private line of texts between the main program and one browser program. Each end lives on one thread.

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace sys {

struct Record { std::int32_t id = 0; std::uint32_t window = 0; std::string text; };

class TextChannel
{
public:
    static std::array<int, 2> open();        // socket pair: [0] stays here, [1] goes to startProgram
    explicit TextChannel (int descriptor);
    ~TextChannel();                          // closes it: the browser program ends

    TextChannel (const TextChannel&) = delete;
    TextChannel& operator= (const TextChannel&) = delete;

    void send (const Record&);               // never waits; keeps the order
    bool flush();                            // false: something still waits, call again after 20 ms
    std::vector<Record> receive();           // when the descriptor is readable
    bool isOpen() const;
    int descriptor() const;                  // the same until the channel is destroyed

private:
    void end();

    int socket;
    bool connected;
    std::string incoming, outgoing;
};

}
