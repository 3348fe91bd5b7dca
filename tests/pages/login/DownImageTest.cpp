#include "pages/login/DownImage.h"

#include <gtest/gtest.h>

#include <thread>

#include "harness/Window.h"

namespace {

// Answers one request.
struct Server
{
    Server (const juce::String& status, const juce::String& type, const juce::MemoryBlock& body)
    {
        listener.createListener (0, "127.0.0.1");
        worker = std::thread ([this, head = "HTTP/1.1 " + status + "\r\nServer: test\r\nContent-Type: " + type + "\r\nContent-Length: "
                                            + juce::String (body.getSize()) + "\r\nConnection: close\r\n\r\n", body]
        {
            const std::unique_ptr<juce::StreamingSocket> client (listener.waitForNextConnection());
            char request[2000];
            client->read (request, sizeof request, false);
            client->write (head.toRawUTF8(), int (head.getNumBytesAsUTF8()));
            client->write (body.getData(), int (body.getSize()));
        });
    }
    ~Server()  { worker.join(); }

    juce::String address() const  { return "http://127.0.0.1:" + juce::String (listener.getBoundPort()) + "/a.png"; }

    juce::StreamingSocket listener;
    std::thread worker;
};

}

TEST (DownImage, BringsPicturesToAnOwnerWhoIsStillThere)
{
    juce::MemoryOutputStream png;
    juce::PNGImageFormat().writeImageToStream (juce::Image (juce::Image::RGB, 7, 5, true), png);
    const struct { const char* status; const char* type; bool fetched; int width; } cases[] {
        { "200 OK", "image/png", true, 7 }, { "200 OK", "text/html", true, 0 }, { "404 Not Found", "image/png", false, -1 } };
    for (const auto& [status, type, fetched, width] : cases)
    {
        const Server server (status, type, png.getMemoryBlock());
        auto owner = std::make_shared<int>();
        int got = -1;
        EXPECT_EQ (DownImage (owner, server.address(), [&] (const juce::Image& image) { got = image.getWidth(); }).run(), fetched);
        test::runLoop (50);
        EXPECT_EQ (got, width) << type;
    }
    const auto owner = std::make_shared<int>();
    EXPECT_FALSE (DownImage ({}, "http://127.0.0.1:1/", {}).run());
    EXPECT_FALSE (DownImage (owner, "file:///etc/passwd", {}).run());
}
