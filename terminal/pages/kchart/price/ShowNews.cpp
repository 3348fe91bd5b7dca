#include "pages/kchart/price/ShowNews.h"

#include "widgets/looks/CImageMgr.h"
#include "widgets/looks/CLookAndFeelMgr.h"

ShowNews* ShowNews::opened = nullptr;

ShowNews::ShowNews (std::vector<K_NewsItem> i) : items (std::move (i))
{
    ShowNews::lookAndFeelChanged();
    setSize (normal.getWidth(), normal.getHeight());
}

ShowNews::~ShowNews()                                           { close(); }

bool ShowNews::isAbout (const std::vector<K_NewsItem>& others) const
{
    return std::equal (items.begin(), items.end(), others.begin(), others.end(),
                       [] (const auto& a, const auto& b) { return a.url == b.url && a.title == b.title; });
}

void ShowNews::lookAndFeelChanged()
{
    const int theme = CLookAndFeelMgr::getInstance()->getStyleIndex();
    normal = getBuiltinImage (theme, pictures::Builtin::news);
    over = getBuiltinImage (theme, pictures::Builtin::newsHover);
    repaint();
}

void ShowNews::paint (juce::Graphics& g)                        { g.drawImageAt (list != nullptr ? over : normal, 0, 0); }

void ShowNews::mouseEnter (const juce::MouseEvent&)
{
    if (opened != nullptr && opened != this)
        opened->close();
    if (list != nullptr || items.empty())
        return;
    opened = this;
    list = std::make_unique<HintInfo> (items);
    list->onFinished = [this]
    {
        // The list still reads itself after it has told this.
        juce::MessageManager::callAsync ([marker = SafePointer<ShowNews> (this)]
        {
            if (marker != nullptr)
                marker->close();
        });
    };
    list->openAt (getScreenBounds().getBottomLeft());
    repaint();
}

void ShowNews::timerCallback()
{
    stopTimer();
    const auto mouse = juce::Desktop::getMousePosition();
    if (getScreenBounds().contains (mouse))
        return;
    if (list != nullptr && list->getScreenBounds().contains (mouse))
        return startTimer (200);                                // leaves the list by another side than its rows
    close();
}

void ShowNews::close()
{
    stopTimer();
    if (opened == this)
        opened = nullptr;
    if (list == nullptr)
        return;
    list = nullptr;
    repaint();
}
