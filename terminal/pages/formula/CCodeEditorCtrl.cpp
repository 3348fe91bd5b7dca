#include "pages/formula/CCodeEditorCtrl.h"

#include "pages/formula/ScrollBarLooks.h"
#include "widgets/looks/Fonts.h"

static constexpr int gutterWidth = 35;                           // the framework's
static const juce::Colour errorColour (255, 214, 217);

static bool isWordLetter (juce::juce_wchar c)
{
    return c < 128 && juce::CharacterFunctions::isLetterOrDigit (c);
}

CCodeEditorCtrl::CCodeEditorCtrl (juce::CodeDocument& text, CCodeEditorTokeniser& reader)
    : CodeEditorComponent (text, &reader), tokeniser (reader), look (makeScrollBarLook())
{
    setLookAndFeel (look.get());
    setFont (juce::Font ("SimSun", 14.0f, juce::Font::plain));
    setScrollbarThickness (13);
    setColour (lineNumberTextId, juce::Colours::black);
    setColour (backgroundColourId, juce::Colours::white);
    setColour (juce::CaretComponent::caretColourId, juce::Colours::black);
    setColour (highlightColourId, juce::Colour (0xffb4d5fa));

    placeholder.setText (L"请在此输入公式算法", juce::dontSendNotification);
    placeholder.setFont (makeYaHeiFont (16.0f));
    placeholder.setColour (juce::Label::textColourId, juce::Colour (204, 204, 204));
    placeholder.setInterceptsMouseClicks (false, false);
    addChildComponent (placeholder);

    suggestionList.setLookAndFeel (look.get());
    suggestionList.contents.suggestionChosen = [this] (int) { insertSelectedSuggestion(); };
    getDocument().addListener (this);
}

CCodeEditorCtrl::~CCodeEditorCtrl()
{
    getDocument().removeListener (this);
    hideKeywordTip();
    suggestionList.setLookAndFeel (nullptr);
    setLookAndFeel (nullptr);
}

void CCodeEditorCtrl::attachSuggestionList()
{
    if (auto* parent = getParentComponent())
        parent->addChildComponent (suggestionList);
}

void CCodeEditorCtrl::setPlaceholderVisible (bool should)
{
    placeholder.setVisible (should);
}

void CCodeEditorCtrl::markErrorLine (int line)
{
    if (std::exchange (errorLine, line) != line)
        repaint();
    if (line >= 0)
        moveCaretTo (Position (getDocument(), line, getDocument().getLine (line).length()), false);
}

//==============================================================================
// Places

int CCodeEditorCtrl::columnsOf (const juce::String& line, int characters) const
{
    int column = 0;
    auto c = line.getCharPointer();
    for (int i = 0; i < characters && ! c.isEmpty(); ++i)
    {
        const auto letter = c.getAndAdvance();
        column += letter == '\t' ? getTabSize() - column % getTabSize()
                : letter < 128 ? 1
                : juce::roundToInt (getFont().getStringWidthFloat (juce::String::charToString (letter)) / getCharWidth());
    }
    return column;
}

float CCodeEditorCtrl::firstColumnX() const
{
    return float (getCharacterBounds (Position (getDocument(), 0, 0)).getX()) - float (hiddenColumns) * getCharWidth();
}

juce::Rectangle<int> CCodeEditorCtrl::placeOf (const Position& position) const
{
    const int column = columnsOf (position.getLineText(), position.getIndexInLine());
    return getCharacterBounds (position).withX (juce::roundToInt (firstColumnX() + float (column) * getCharWidth()));
}

CCodeEditorCtrl::Position CCodeEditorCtrl::positionAt (juce::Point<int> at, bool nearest) const
{
    const int line = juce::jlimit (0, juce::jmax (0, getDocument().getNumLines() - 1), at.y / getLineHeight() + getFirstLineOnScreen());
    const auto text = getDocument().getLine (line).trimCharactersAtEnd ("\r\n");
    const float column = (float (at.x) - firstColumnX()) / getCharWidth();
    int index = 0;
    for (int left = 0; index < text.length(); ++index)
    {
        const int right = columnsOf (text, index + 1);
        if (column < (nearest ? 0.5f * float (left + right) : float (right)))
            break;
        left = right;
    }
    return { getDocument(), line, index };
}

// So that the framework finds the character that stands there.
juce::MouseEvent CCodeEditorCtrl::inFrameworkColumns (const juce::MouseEvent& event) const
{
    const auto there = getCharacterBounds (positionAt (event.getPosition(), true));
    return event.withNewPosition (juce::Point<int> (there.getX(), event.y));
}

juce::Rectangle<int> CCodeEditorCtrl::getCaretRectangleForCharIndex (int index) const
{
    return placeOf (Position (getDocument(), index));
}

void CCodeEditorCtrl::updateCaretPosition()
{
    for (auto* child : getChildren())
        if (auto* caret = dynamic_cast<juce::CaretComponent*> (child))
            caret->setCaretPosition (placeOf (getCaretPos()));
}

void CCodeEditorCtrl::caretPositionMoved()
{
    const int column = columnsOf (getCaretPos().getLineText(), getCaretPos().getIndexInLine());
    const int before = std::exchange (hiddenColumns, 0);
    if (column > getNumColumnsOnScreen() - 2)
    {
        scrollToColumn (column + 2 - getNumColumnsOnScreen());
        const int shown = juce::roundToInt ((float (gutterWidth) - firstColumnX()) / getCharWidth());
        hiddenColumns = juce::jmax (0, column + 2 - getNumColumnsOnScreen() - shown);
    }
    updateCaretPosition();
    if (hiddenColumns != before)
        repaint();
}

//==============================================================================
void CCodeEditorCtrl::paint (juce::Graphics& g)
{
    g.fillAll (findColour (backgroundColourId));
    g.reduceClipRegion (getLocalBounds().withTrimmedLeft (gutterWidth).withTrimmedRight (getScrollbarThickness()));    // where the framework repaints

    auto& text = getDocument();
    const auto clip = g.getClipBounds();
    const int height = getLineHeight(), first = getFirstLineOnScreen();
    const int last = juce::jmin (text.getNumLines() - 1, first + clip.getBottom() / height);
    const auto selection = getHighlightedRegion();
    const float left = firstColumnX(), width = getCharWidth();
    g.setFont (getFont());

    for (int line = first + juce::jmax (0, clip.getY() / height); line <= last; ++line)
    {
        const auto content = text.getLine (line);
        const int start = Position (text, line, 0).getPosition(), y = (line - first) * height;
        const auto xOf = [&] (int index) { return left + width * float (columnsOf (content, index)); };

        if (line == errorLine)
        {
            g.setColour (errorColour);
            g.fillRect (gutterWidth, y, getWidth(), height);
        }
        if (const auto marked = (selection - start).getIntersectionWith ({ 0, content.length() }); ! marked.isEmpty())
        {
            g.setColour (findColour (highlightColourId));
            g.fillRect (xOf (marked.getStart()), float (y), xOf (marked.getEnd()) - xOf (marked.getStart()), float (height));
        }

        for (const auto& piece : tokeniser.getPieces (line))
        {
            const float x = xOf (piece.start);
            if (x > float (clip.getRight()))
                break;
            const auto shown = content.substring (piece.start, piece.end).trimCharactersAtEnd ("\r\n");
            const int tab = shown.indexOfChar ('\t');            // only comments and texts hold any
            g.setColour (getColourForTokenType (piece.type));
            g.drawText (tab < 0 ? shown : shown.substring (0, tab), juce::Rectangle<float> (x, float (y), 4000.0f, float (height)),
                        juce::Justification::centredLeft, false);
            for (int i = tab; i >= 0 && i < shown.length(); ++i)
                if (shown[i] != '\t')
                    g.drawText (juce::String::charToString (shown[i]), juce::Rectangle<float> (xOf (piece.start + i), float (y), 40.0f, float (height)),
                                juce::Justification::centredLeft, false);
        }
    }
}

void CCodeEditorCtrl::resized()
{
    CodeEditorComponent::resized();
    placeholder.setBounds (30, 0, getWidth() - 32, 18);
}

//==============================================================================
// Completion

int CCodeEditorCtrl::wordStart() const
{
    auto start = getCaretPos();
    while (start.getIndexInLine() > 0 && isWordLetter (start.movedBy (-1).getCharacter()))
        start.moveBy (-1);
    return start.getPosition();
}

juce::String CCodeEditorCtrl::typedWord() const
{
    return getDocument().getTextBetween (Position (getDocument(), wordStart()), getCaretPos());
}

juce::String CCodeEditorCtrl::selectedName() const
{
    return suggestionList.contents.getItem (suggestionList.getSelectedRow()).upToFirstOccurrenceOf (" ", false, false);
}

// What the formula names itself: a word that the language does not know and that stands elsewhere, too.
bool CCodeEditorCtrl::isOwnName (const Position& start, const juce::String& word)
{
    if (isParameter && isParameter (word))
        return true;
    for (int line = 0; line < getDocument().getNumLines(); ++line)
        for (const auto& piece : tokeniser.getPieces (line))
            if ((piece.type == CCodeEditorTokeniser::identifier || piece.type == CCodeEditorTokeniser::colonVariable)
                && (line != start.getLineNumber() || piece.start != start.getIndexInLine())
                && getDocument().getLine (line).substring (piece.start, piece.end).equalsIgnoreCase (word))
                return true;
    return false;
}

// Return takes the first of them, so they are there only for what may become a keyword: else it begins a new line.
void CCodeEditorCtrl::updateSuggestions()
{
    const auto caret = getCaretPos();
    const Position start (getDocument(), wordStart());
    const auto* piece = tokeniser.pieceAt (start);
    const bool isWord = piece != nullptr && piece->start == start.getIndexInLine() && piece->end == caret.getIndexInLine();
    const auto word = typedWord();
    const bool isOpen = isWord && (piece->type == CCodeEditorTokeniser::keyword
                                   || (piece->type == CCodeEditorTokeniser::identifier && ! isOwnName (start, word)));
    const auto rows = isOpen ? completeKeyword (word) : juce::StringArray();
    if (rows.isEmpty())
        suggestionList.setVisible (false);
    else
        suggestionList.showFor (rows, placeOf (start).withRight (placeOf (caret).getX()) + getPosition());
}

bool CCodeEditorCtrl::keyPressed (const juce::KeyPress& key)
{
    hideKeywordTip();
    if (suggestionList.isVisible())
    {
        if (key == juce::KeyPress::downKey || key == juce::KeyPress::upKey)
        {
            suggestionList.moveSelection (key == juce::KeyPress::downKey ? 1 : -1);
            return true;
        }
        if (key == juce::KeyPress::returnKey && ! selectedName().equalsIgnoreCase (typedWord()))    // BEGIN is complete: the next line follows
        {
            insertSelectedSuggestion();
            return true;
        }
        if (key == juce::KeyPress::escapeKey)
        {
            suggestionList.setVisible (false);
            return true;
        }
    }

    const bool used = CodeEditorComponent::keyPressed (key);
    const bool typed = isWordLetter (key.getTextCharacter()) && ! key.getModifiers().isCtrlDown();
    if (! isReadOnly() && (typed || key.isKeyCode (juce::KeyPress::backspaceKey)))
        updateSuggestions();
    else
        suggestionList.setVisible (false);
    return used;
}

// The dialog's button for closing looks at the keys itself, whoever takes the press: Escape is meant for the list.
bool CCodeEditorCtrl::keyStateChanged (bool isDown)
{
    return suggestionList.isVisible() || CodeEditorComponent::keyStateChanged (isDown);
}

void CCodeEditorCtrl::insertTextAtCaret (const juce::String& text)
{
    placeholder.setVisible (false);
    CodeEditorComponent::insertTextAtCaret (text);
}

void CCodeEditorCtrl::insertSelectedSuggestion()
{
    suggestionList.setVisible (false);
    grabKeyboardFocus();
    const auto name = selectedName();
    if (name.isEmpty())
        return;
    getDocument().newTransaction();                              // one undo brings back what was typed
    selectRegion (Position (getDocument(), wordStart()), getCaretPos());
    insertTextAtCaret (name);
    getDocument().newTransaction();
}

//==============================================================================
void CCodeEditorCtrl::mouseDown (const juce::MouseEvent& event)
{
    suggestionList.setVisible (false);
    hideKeywordTip();
    CodeEditorComponent::mouseDown (inFrameworkColumns (event));
}

void CCodeEditorCtrl::mouseDrag (const juce::MouseEvent& event)          { CodeEditorComponent::mouseDrag (inFrameworkColumns (event)); }
void CCodeEditorCtrl::mouseDoubleClick (const juce::MouseEvent& event)   { CodeEditorComponent::mouseDoubleClick (inFrameworkColumns (event)); }

void CCodeEditorCtrl::mouseMove (const juce::MouseEvent& event)
{
    CodeEditorComponent::mouseMove (event);
    const auto at = positionAt (event.getPosition(), false);
    const auto* piece = tokeniser.pieceAt (at);
    const bool isBehindText = event.y / getLineHeight() + getFirstLineOnScreen() >= getDocument().getNumLines()
                           || at.getIndexInLine() >= at.getLineText().trimCharactersAtEnd ("\r\n").length();
    if (piece == nullptr || isBehindText || piece->type != CCodeEditorTokeniser::keyword)
        return hideKeywordTip();
    const Position start (getDocument(), at.getLineNumber(), piece->start);
    if (keywordTip != nullptr && tipStart == start.getPosition())
        return;

    hideKeywordTip();
    const auto word = at.getLineText().substring (piece->start, piece->end);
    const auto* info = lookUpKeyword (word == "[" || word == "]" ? juce::String ("[]") : word);
    auto* parent = getParentComponent();
    if (parent == nullptr || info == nullptr || (info->caption.isEmpty() && info->help.isEmpty()) || suggestionList.isVisible())
        return;
    keywordTip = std::make_unique<CKeyWordTip> (*info);
    parent->addChildComponent (*keywordTip);
    keywordTip->layoutAt (getX() + event.x, placeOf (start) + getPosition(), parent->getWidth(), getBounds().getCentreY());
    keywordTip->setVisible (true);
    tipStart = start.getPosition();
}

void CCodeEditorCtrl::hideKeywordTip()
{
    keywordTip.reset();
    tipStart = -1;
}

void CCodeEditorCtrl::focusGained (FocusChangeType cause)
{
    CodeEditorComponent::focusGained (cause);
    placeholder.setVisible (false);
    suggestionList.setVisible (false);
    if (auto* parent = getParentComponent())
        parent->repaint();                                       // draws the frame
}

void CCodeEditorCtrl::focusLost (FocusChangeType cause)
{
    CodeEditorComponent::focusLost (cause);
    placeholder.setVisible (getDocument().getNumCharacters() == 0);
    if (! suggestionList.hasKeyboardFocus (true))
        suggestionList.setVisible (false);
    if (auto* parent = getParentComponent())
        parent->repaint();
}

void CCodeEditorCtrl::addPopupMenuItems (juce::PopupMenu& menu, const juce::MouseEvent*)
{
    namespace ids = juce::StandardApplicationCommandIDs;
    const bool writable = ! isReadOnly(), marked = ! getHighlightedRegion().isEmpty();
    auto& undo = getDocument().getUndoManager();
    menu.addItem (ids::cut, L"剪切", writable && marked);
    menu.addItem (ids::copy, L"复制", marked);
    menu.addItem (ids::paste, L"粘贴", writable);
    menu.addItem (ids::del, L"删除", writable);
    menu.addSeparator();
    menu.addItem (ids::selectAll, L"全选");
    menu.addSeparator();
    menu.addItem (ids::undo, L"撤销", undo.canUndo());
    menu.addItem (ids::redo, L"重做", undo.canRedo());
}
