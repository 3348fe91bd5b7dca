#include <gtest/gtest.h>

#include "harness/ChartBars.h"
#include "harness/Theme.h"
#include "harness/Window.h"
#include "pages/kchart/indicator/CFormula_View.h"
#include "pages/kchart/indicator/CFormulaBlock.h"
#include "widgets/looks/Colours.h"

namespace {

using test::Bars;

struct Listener : CFormulaBlock::CListener
{
    juce::StringArray heard;
    void onFormulaChanged (const juce::String& name, int leaves) override { heard.add ((leaves != 0 ? "-" : "+") + name); }
    void changeFormulaRequested (CFormulaBlock& block) override           { heard.add ("change " + block.getFormulaName()); }
};

// The view alone: 700 x 100, bars 10 wide and 4 apart, the first at x = 5.
juce::Image paintView (Bars& series, const std::string& source, int kind = CFormula::indicator)
{
    CFormula_Data data (series);
    data.setFormula (test::formula ("TEST", source, kind));
    EXPECT_TRUE (data.calculate());
    EXPECT_EQ (data.getRunError(), 0) << source;
    CFormula_View view (data);
    view.setBounds ({ 0, 0, 700, 100 });
    view.useRange (100, 0);
    juce::Image image (juce::Image::ARGB, 700, 100, true);
    juce::Graphics g (image);
    view.paint (g);
    return image;
}

// Columns of a row that are painted, up to `to`.
juce::String painted (const juce::Image& image, int row, int to)
{
    juce::String text;
    for (int x = 0; x < to; ++x)
    {
        const int alpha = image.getPixelAt (x, row).getAlpha();
        text << (alpha == 0 ? "." : alpha < 250 ? "+" : "#");
    }
    return text;
}

}

TEST (FormulaView, drawsToThePixel)
{
    const test::Theme theme (0);
    Bars series (80, 50);
    series.show (0, 49);                             // not at the newest bar: no free places at the right

    // A stick of half the bar's width, of all of it, of a tenth; the plot is 78 pixels high from 20 to 98.
    EXPECT_EQ (painted (paintView (series, "STICKLINE(1,0,100,5,0);"), 50, 14), "..+#####+.....");
    EXPECT_EQ (painted (paintView (series, "STICKLINE(1,0,100,10,0);"), 50, 14), "###########...");
    EXPECT_EQ (painted (paintView (series, "STICKLINE(1,0,100,0.8,0);"), 50, 14), ".....#........");
    EXPECT_EQ (painted (paintView (series, "X:100,STICK;"), 50, 28), ".....#.............#........");
    EXPECT_EQ (painted (paintView (series, "VERTLINE(BARPOS=1);"), 50, 14).substring (4, 6), "++");

    EXPECT_EQ (painted (paintView (series, "X:0; REFLINE:50,200;"), 59, 14), "++++++++....++");

    // A missing value leaves a gap in a plain line; dashes go over it.
    const auto gapAt = [&] (const char* style)
    {
        const auto image = paintView (series, std::string ("X:IF(BARPOS=4,DRAWNULL,50)") + style + ";");
        int empty = 0;
        for (int x = 34; x < 60; ++x)
            empty += painted (image, 58, 70)[x] == '.' && painted (image, 59, 70)[x] == '.' ? 1 : 0;
        return empty;
    };
    EXPECT_GE (gapAt (""), 25);
    EXPECT_LE (gapAt (",LINEDASH"), 10);
    EXPECT_GE (gapAt (",LINEDOT"), 25);
}

TEST (FormulaView, losesNoStick)
{
    const test::Theme theme (0);
    Bars crowded (4000, 4000), firstDay (1, 1);
    for (const char* style : { ",STICK;", ",COLORSTICK;", ",VOLSTICK;" })
    {
        for (const char* bar : { "2001", "2002", "2003", "2004", "2005", "2006" })
            EXPECT_TRUE (painted (paintView (crowded, "X:IF(BARPOS=" + std::string (bar) + ",100,1)" + style), 50, 700).containsChar ('#')) << bar << style;
        EXPECT_TRUE (painted (paintView (firstDay, std::string ("X:100") + style), 50, 700).containsChar ('#')) << style;
    }
}

TEST (FormulaBlock, followsItsSeriesAndTellsWhatItShows)
{
    const test::Theme theme (0);
    test::loadFormulas();
    Bars series (300, 100);
    Listener listener;
    auto block = std::make_unique<CFormulaBlock>();
    block->setListener (&listener);
    EXPECT_FALSE (block->setFormula (&series, L"没有这个指标", nullptr));
    ASSERT_TRUE (block->setFormula (&series, "MACD", nullptr));
    block->recalculate();
    block->setSize (700, 160);
    EXPECT_EQ (block->getFormulaKind(), CFormula::indicator);
    EXPECT_EQ (block->getData()->getLastIndex(), 299);

    // Moving the window runs nothing: the results stay the same objects.
    const auto before = block->getData()->getResults().front().line;
    series.show (100, 199);
    block->updateData (CGraphBasicData::windowMoved);
    EXPECT_EQ (block->getData()->getFirstIndex(), 100);
    EXPECT_EQ (block->getData()->getResults().front().line, before);
    block->updateData (CGraphBasicData::barsLoaded);
    EXPECT_NE (block->getData()->getResults().front().line, before);

    EXPECT_FALSE (block->notifyFormulaChanged (L"没有这个指标"));
    EXPECT_EQ (block->getFormulaName(), "MACD");
    EXPECT_TRUE (block->notifyFormulaChanged ("KDJ"));
    EXPECT_TRUE (block->reloadFormula());
    block = nullptr;
    EXPECT_EQ (listener.heard.joinIntoString (" "), "+MACD -MACD +KDJ -KDJ");
}

TEST (FormulaBlock, maySeeItsOwnerEndItByItsCross)
{
    const test::Theme theme (0);
    test::loadFormulas();
    Bars series (60, 50);
    struct : juce::Component
    {
        void mouseDown (const juce::MouseEvent&) override       { isHit = true; }
        bool isHit = false;
    } chart;
    auto block = std::make_unique<CFormulaBlock>();
    ASSERT_TRUE (block->setFormula (&series, "MACD", nullptr));
    block->setButtonsVisible (true);
    block->setSize (700, 160);
    chart.addAndMakeVisible (*block);
    test::show (chart, 700, 160);
    bool isStillThere = false;
    block->onClose = [&block, &isStillThere, own = std::make_shared<int>()] (CFormulaBlock*)
    {
        const std::weak_ptr<int> ofThisFunction (own);
        auto& result = isStillThere;
        block = nullptr;
        result = ! ofThisFunction.expired();
    };
    test::doubleClick (*test::find<juce::ImageButton> (*block), { 10, 10 });
    EXPECT_EQ (block, nullptr);
    EXPECT_TRUE (isStillThere);
    EXPECT_FALSE (chart.isHit) << "by the second click of a double-click";
}

TEST (FormulaBlock, saysWhereAnIndicatorDoesNotApply)
{
    const test::Theme theme (0);
    test::loadFormulas();
    Bars series (60, 50);
    CFormulaBlock block;
    ASSERT_TRUE (block.setFormula (&series, "MACD", nullptr));
    const auto at = [&] (int period, int type, const wchar_t* name)
    {
        series.setPeriod (period);
        series.info().type = type;
        return block.getServiceRestriction (name);
    };
    EXPECT_EQ (block.getServiceRestriction (L"AI估值"), 64);
    EXPECT_EQ (at (5, v1::objStock, L"资金博弈"), 0);
    EXPECT_EQ (at (6, v1::objStock, L"资金博弈"), 0);
    EXPECT_EQ (at (4, v1::objStock, L"资金博弈"), 32);
    EXPECT_EQ (at (5, v1::objIndex, L"资金博弈"), 8);
    EXPECT_EQ (at (5, v1::objStock, L"北向净买"), 4);
    EXPECT_EQ (at (4, v1::objStock, L"小时策略"), 0);
    EXPECT_EQ (at (5, v1::objStock, L"小时策略"), 32);
    EXPECT_EQ (at (4, v1::objStock, L"MACD"), 0);
}

// Every output of the language, for a person to look at; here it only counts that each draws something.
class FormulaPictures : public testing::TestWithParam<int> {};

TEST_P (FormulaPictures, showEveryStyleAndDrawing)
{
    const test::Theme theme (GetParam());
    const struct { const char* name; const char* source; int kind = CFormula::indicator; } rows[] = {
        { "线", "A:C; B:MA(C,10); D:MA(C,20),LINETHICK3; E:MA(C,30),COLORRED;" }, { "STICK", "X:C-15,STICK;" }, { "COLORSTICK", "X:C-MA(C,10),COLORSTICK;" },
        { "VOL", "V1:VOL,VOLSTICK; M:MA(VOL,5);" }, { "LINESTICK", "X:C,LINESTICK;" }, { "CROSSDOT", "X:C,CROSSDOT;" },
        { "CIRCLEDOT", "X:C,CIRCLEDOT;" }, { "POINTDOT", "X:C,POINTDOT;" }, { "LINEDASH", "X:C,LINEDASH; Y:C+1,LINEDOT; Z:C+2,LINEDASHDOT;" },
        { "DRAWICON", "X:C; DRAWICON(CROSS(C,MA(C,5)),L,1),ALIGN2; DRAWICON(CROSS(MA(C,5),C),H,2),ALIGN1; DRAWICON(MOD(BARPOS,20)=0,C,9);" },
        { "DRAWLINE", "X:C; DRAWLINE(BARPOS=230,L,BARPOS=260,H,0),COLORRED; DRAWLINE(BARPOS=240,C,BARPOS=250,C,1),LINEDASH;" },
        { "POLYLINE", "X:C,POINTDOT; POLYLINE(MOD(BARPOS,8)=0,C),COLORYELLOW;" }, { "STICKLINE", "STICKLINE(C>O,C,O,8,0),COLORRED; STICKLINE(C<O,C,O,8,1),COLORCYAN;" },
        { "DRAWTEXT", "X:C; DRAWTEXT(MOD(BARPOS,20)=0,H,'高点'),COLORRED,PXUP10;" }, { "DRAWNUMBER", "X:C; DRAWNUMBER(MOD(BARPOS,15)=0,H,C,2),PXUP4;" },
        { "VERTLINE", "X:C; VERTLINE(MOD(BARPOS,20)=0),LINEDASH,COLORGRAY;" }, { "PARTLINE", "PARTLINE(C>MA(C,10),C),COLORRED; PARTLINE(C<=MA(C,10),C),COLORGREEN;" },
        { "FILLRGN", "FILLRGN(C>MA(C,10),C,MA(C,10)),COLORRED; FILLRGN(C<=MA(C,10),C,MA(C,10)),COLORGREEN;" },
        { "FILLRGNEX", "FILLRGNEX(C>MA(C,10),C,MA(C,10)),COLORRED; FILLRGNEX(C<=MA(C,10),C,MA(C,10)),COLORBLUE;" },
        { "DRAWBAND", "DRAWBAND(C>MA(C,10),C-MA(C,10),(C-MA(C,10))/2),COLORMAGENTA;" }, { "KLINE", "KLINE(O,H,L,C,0);" },
        { "DRAWGBK", "X:C; DRAWGBK(1,COLORRGB(90,0,0),COLORRGB(0,0,90),0);" }, { "DRAWSL", "X:C; DRAWSL(MOD(BARPOS,30)=0,C,0.05,10,2),COLORYELLOW;" },
        { "PLANELINEEX", "X:C; PLANELINEEX(1,100,900,500),COLORRED; DRAWTEXTEX(1,0,400,100,'说明文字'),COLORYELLOW;" },
        { "STICKLINEEX", "STICKLINEEX(MOD(BARPOS,3)=0,C,O,3,0),COLORRED; STICKLINEUD(MOD(BARPOS,10)=0,C,C>O,4,0);" },
        { "交易系统", "ENTERLONG:CROSS(C,MA(C,5)); EXITLONG:CROSS(MA(C,5),C);", CFormula::trader }, { "选股", "X:CROSS(C,MA(C,5));", CFormula::selector }
    };

    constexpr int columns = 3, width = 520, height = 170;
    Bars series (300, 80);
    juce::Image sheet (juce::Image::RGB, columns * width, (int (std::size (rows)) + columns - 1) / columns * height, true);
    juce::Graphics g (sheet);
    g.fillAll (juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::panel));
    int place = 0;
    for (const auto& row : rows)
    {
        CFormulaBlock block;
        block.setSource (&series, test::formula (row.name, row.source, row.kind), nullptr);
        block.recalculate();
        block.setSize (width - 8, height - 8);
        EXPECT_EQ (block.getData()->getRunError(), 0) << row.source;

        const auto area = block.getPlotArea();
        juce::Image plot (juce::Image::ARGB, area.getWidth(), area.getHeight(), true);
        juce::Graphics own (plot);
        CFormula_View view (*block.getData());
        view.setBounds (plot.getBounds());
        view.paint (own);
        int drawn = 0;
        for (int y = 0; y < plot.getHeight(); ++y)
            for (int x = 0; x < plot.getWidth(); ++x)
                drawn += plot.getPixelAt (x, y).getAlpha() > 0 ? 1 : 0;
        EXPECT_GT (drawn, 50) << row.name;

        juce::Graphics::ScopedSaveState state (g);
        g.setOrigin (place % columns * width + 4, place / columns * height + 4);
        block.paintEntireComponent (g, false);
        ++place;
    }
    test::keepPicture (sheet, GetParam() == 0 ? "formula-styles-dark" : "formula-styles-light");
}

TEST_P (FormulaPictures, showEveryShippedIndicator)
{
    const test::Theme theme (GetParam());
    test::loadFormulas();
    CFormulaMgr::Formulas all;
    CFormulaMgr::getInstance()->getAllFormulas (all);
    constexpr int columns = 2, width = 760, height = 170;
    Bars series (400, 120);
    juce::Image sheet (juce::Image::RGB, columns * width, (int (all.size()) + columns - 1) / columns * height, true);
    juce::Graphics g (sheet);
    g.fillAll (juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::panel));
    int place = 0;
    for (const auto& formula : all)
    {
        CFormulaBlock block;
        ASSERT_TRUE (block.setFormula (&series, juce::String::fromUTF8 (formula->getName().c_str()), nullptr));
        block.recalculate();
        block.setButtonsVisible (true);
        block.setSize (width - 8, height - 8);
        EXPECT_FALSE (block.getData()->getResults().empty()) << formula->getName();
        juce::Graphics::ScopedSaveState state (g);
        g.setOrigin (place % columns * width + 4, place / columns * height + 4);
        block.paintEntireComponent (g, false);
        ++place;
    }
    EXPECT_GE (place, 16);
    test::keepPicture (sheet, GetParam() == 0 ? "indicators-dark" : "indicators-light");
}

TEST_P (FormulaPictures, sayWhyAFormulaGaveNothing)
{
    const test::Theme theme (GetParam());
    Bars series (60, 50);
    juce::Image sheet (juce::Image::RGB, 600, 300, true);
    juce::Graphics g (sheet);
    g.fillAll (juce::LookAndFeel::getDefaultLookAndFeel().findColour (colours::panel));
    for (const bool overThePrice : { false, true })
    {
        CFormulaBlock block;
        block.setSimpleMode (overThePrice);
        block.setSource (&series, test::formula ("PAIR", "X:DATA2.CLOSE;"), nullptr);
        block.recalculate();
        block.setSize (600, 150);
        juce::Graphics::ScopedSaveState state (g);
        g.setOrigin (0, overThePrice ? 150 : 0);
        block.paintEntireComponent (g, false);
    }
    test::keepPicture (sheet, GetParam() == 0 ? "formula-error-dark" : "formula-error-light");
    for (const int top : { 30, 150 })
    {
        const auto background = sheet.getPixelAt (20, top + 5);
        int written = 0;
        for (int y = top + 5; y < top + 100; ++y)
            for (int x = 100; x < 500; ++x)
                written += sheet.getPixelAt (x, y) != background ? 1 : 0;
        EXPECT_GT (written, 300) << top;
    }
}

INSTANTIATE_TEST_SUITE_P (Themes, FormulaPictures, testing::Values (0, 1));
