#include "pages/login/DownImage.h"

#include "data/Answer.h"
#include "sys/gui/Http.h"

static constexpr int largestPicture = 10 << 20;

bool DownImage::run() const
{
    if (owner.expired() || address.isEmpty())
        return false;
    juce::StringPairArray headers (true);
    const auto stream = sys::gui::openHttp (address, 8000, &headers);
    if (stream == nullptr)
        return false;

    juce::MemoryBlock data;
    if (stream->readIntoMemoryBlock (data, largestPicture + 1) > largestPicture)
        return false;
    juce::MemoryInputStream content (data, false);
    juce::JPEGImageFormat jpeg;
    juce::PNGImageFormat png;
    const auto type = headers["Content-Type"];
    const auto image = type.containsIgnoreCase ("jpeg") || type.containsIgnoreCase ("jpg") ? jpeg.decodeImage (content)
                     : type.containsIgnoreCase ("png") ? png.decodeImage (content) : juce::Image();
    callOwner (owner, [tell = done, image] { tell (image); });
    return true;
}
