#include "pages/stock/Marquee.h"

void Marquee::setContentWidth (int width)
{
    contentWidth = width;
    content->setBounds (getWidth(), 0, width, getHeight());
    setMoving (width > 0);
}

void Marquee::moveContent (int pixels)
{
    int x = content->getX() + pixels;
    if (x > getWidth())
        x = -contentWidth;
    else if (x < -contentWidth)
        x = getWidth();
    content->setTopLeftPosition (x, 0);
}

void Marquee::timerCallback()
{
    if (isShowing())
        moveContent (-1);
}
