/*
 * Checks the formula compiler from outside: a source text goes in, and either an error code with
 * its place or a program with its outputs, parameters and reference lines comes out. Lines count
 * from 0 in the results, and compileErrorText adds one for the reader. A formula that refers to
 * another finds it through CFormulaMgr, which the tests share, so addHelper() has to run before
 * such a source is compiled. The instructions and their packed form are checked too, because files
 * hold them.
 */
#include <gtest/gtest.h>

#include "data/formula/CFormulaMgr.h"
#include "data/formula/CodePacker.h"
#include "data/formula/FormulaErrors.h"
#include "data/formula/FormulaTokens.h"

namespace {

// A source and what compile() must say about it. Code 0 stands for success; the line counts from
// 0.
struct Wrong { int kind; std::string source; int code, line; };

// Does not compile yet. The name matters: the row with "SELF.X" needs a formula that refers to
// itself.
std::shared_ptr<CFormula> make (int kind, const std::string& source)
{
    auto formula = CFormula::create (kind);
    formula->setName ("SELF");
    formula->setSourceText (source);
    return formula;
}

// DIF is an output, DIFF only a variable because of its :=. So "HELPER.DIF" can be referred to,
// while "HELPER.DIFF" gives 52.
void addHelper()                                     // to be referred to
{
    const auto helper = make (0, "DIF:C; DIFF:=O;");
    helper->setName ("HELPER");
    CFormulaMgr::getInstance()->addFormula (helper);
}

std::string repeated (const std::string& text, int count)
{
    std::string all;
    for (int i = 0; i < count; ++i)
        all += text;
    return all;
}

}

TEST (FormulaCompiler, tellsEachErrorWithItsLine)
{
    addHelper();
    const std::vector<Wrong> wrong {
        { 0, "", 2, 0 },                              { 0, "A:=1;", 2, 0 },
        { 0, "X:C+;", 3, 0 },                         { 0, "A:=1<2<3; B:A;", 3, 0 },
        { 0, "A:=1 B:=2;", 4, 0 },                    { 0, "A:=1;\nB:=2\nD:=3;\nX:C;", 4, 1 },
        { 0, "X:C;\nY:MA(C,5),DOTLINE;", 13, 1 },     { 0, "X:C,Y:O;", 4, 0 },
        { 0, "X:MA(C,5", 6, 0 },                      { 0, "X:MA(C,5,6);", 6, 0 },
        { 0, "X:C;\n{ never closed", 7, 1 },          { 0, "X:C; }", 7, 0 },
        { 0, "X:\"MACD.DIF;", 8, 0 },                 { 0, "X:MA(5,C);", 15, 0 },
        { 0, "X:\"MACD.DIF(12,26,9)\";", 8, 0 },
        { 0, "X:IF(C>O,'A',1);", 15, 0 },             { 0, "X:1.;", 16, 0 },
        { 0, "X:MA(C);", 17, 0 },                     { 0, "X:IF C>O;", 17, 0 },
        { 0, "OPEN:=1; X:C;", 19, 0 },                { 0, "SHIFT:=1; X:C;", 19, 0 },
        { 0, "ABCDEFGHIJKLMNOPQ:C;", 20, 0 },
        { 0, "一二三四五六七八九:C;", 20, 0 },        { 0, "B:A+1; A:=1;", 22, 0 },
        { 0, "X:FOO(C,5);", 22, 0 },                  { 0, "X:C;\nX:O;", 23, 1 },
        { 0, "X:\"MACD.DIF#MIN7\";", 27, 0 },         { 0, "X:\"NOBODY.DIF\";", 29, 0 },
        { 0, "INPUT:N(500,1,100); X:C;", 31, 0 },     { 0, "INPUT:N(5,1,100,0); X:C;", 32, 0 },
        { 1, "C>O; C<O;", 34, 0 },                    { 0, "X:\"LIB@\";", 35, 0 },
        { 2, "B:C;", 38, 0 },                         { 2, "C>O;", 38, 0 },
        { 0, "X:\"SH600000$PRICE\";", 39, 0 },        { 0, "X:STRLEN('" + repeated ("a", 1001) + "');", 40, 0 },
        { 1, "DRAWTEXT(C>O,C,'a');", 41, 0 },         { 0, "X:'AB'+'CD';", 42, 0 },
        { 0, "INPUT:N(5,1,100,1,1); X:C;", 46, 0 },   { 0, "A:=C; A[1]:=C; X:A;", 48, 0 },
        { 0, "A:=1; X:A[1];", 49, 0 },                { 0, "X:SORT(C,0,1,2);", 50, 0 },
        { 0, "X:\"SELF.X\";", 51, 0 },                { 0, "BREAK; X:C;", 3, 0 },
        // What is left open ends on its line.
        { 0, "X:='abc;\nY:C;\nZ:STRLEN('d');", 8, 0 }, { 0, "REFLINE:20,80\nX:C;\nY:O;", 4, 0 },
        { 0, "REFLINE:20,80 X:C;", 4, 0 },            { 0, "X:C;\nREFLINE:20,80\n", 4, 1 },
        // Chinese marks look like those of the language.
        { 0, "X:C;\nY:MA(C，5);", 5, 1 },             { 0, "均线:C；Y:O;", 5, 0 },
        { 0, "A：C;", 5, 0 },                         { 0, "X:C；", 5, 0 },
        { 0, "X:MA（C,5);", 5, 0 },                   { 0, "X:\"HELPER.DIFF\";", 52, 0 },
        // Whatever is typed ends with an error, and soon.
        { 0, "X:" + repeated ("(", 100'000) + "C", 3, 0 },
        { 0, "X:" + repeated ("-", 100'000) + "C;", 3, 0 },
        { 0, repeated ("BEGIN ", 40'000), 3, 0 },
        { 0, repeated ("WHILE 1 DO ", 30) + "A:=1; X:C;", 3, 0 },
        { 0, "X:C" + repeated ("+C", 100'000) + ";", 3, 0 },
        { 0, std::string (5'000'000, 'X'), 3, 0 },
        { 0, "X:" + repeated ("1", 2000) + ";", 3, 0 },
        { 0, "INPUT:A1(1),A2(1),A3(1),A4(1),A5(1),A6(1),A7(1),A8(1),A9(1),B1(1),B2(1),B3(1),B4(1),B5(1),B6(1),B7(1),B8(1); X:C;", 11, 0 }
    };
    for (const auto& one : wrong)
    {
        // No row expects -1, so a compile() that leaves the line untouched is noticed.
        int line = -1;
        // Sources reach 5,000,000 characters; the message needs only the beginning.
        const auto shown = one.source.substr (0, 60);
        const auto formula = make (one.kind, one.source);
        EXPECT_EQ (formula->compile (nullptr, nullptr, &line), one.code) << shown;
        EXPECT_EQ (line, one.line) << shown;
        // A failed compile must leave no program that could be run.
        EXPECT_EQ (formula->getProgram(), nullptr) << shown;
    }
}

TEST (FormulaCompiler, marksThePlaceOfAnError)
{
    int line = -1, column = -1;
    // 中 is assigned and therefore known; the error belongs to UNKNOWN on the second line.
    EXPECT_EQ (make (0, "X:C;\n\t中:=1; Y:UNKNOWN;")->compile (&column, nullptr, &line), 22);
    EXPECT_EQ (line, 1);
    EXPECT_EQ (column, 12);
}

TEST (FormulaTokens, endWithTheTextAlsoInsideACharacter)
{
    // One byte and then three in UTF-8, so sizes 2 and 3 cut the second character. Even the empty
    // text must give a token, or back() would have nothing to return.
    const std::string_view text = "C。";
    for (size_t size = 0; size <= text.size(); ++size)
        EXPECT_EQ (readAllFormulaTokens (text.substr (0, size)).back().finish, size);
}

TEST (FormulaCompiler, acceptsWhatIsRight)
{
    addHelper();
    const Wrong right[] = {
        { 2, "ENTERLONG:CROSS(C,MA(C,5)); exitlong:CROSS(MA(C,5),C);", 0, 0 },
        { 1, "C>O;", 0, 0 },                          { 3, "C>REF(C,1)*1.05;", 0, 0 },
        { 0, "ABCDEFGHIJKLMNOP:C;", 0, 0 },           { 0, "一二三四五六七八:C;", 0, 0 },
        { 0, "x:收盘价 // comment", 0, 0 },           { 0, "WEEK:=1; X:WEEK{a;b}+1,COLORRED,LINETHICK2;", 0, 0 },
        { 0, "X:\"HELPER.DIF\"+\"HELPER\";", 0, 0 },   { 0, "REFLINE:20 SOLID,\n80; X:DRAWTEXT(C>O,C,'涨，停');", 0, 0 },
        { 0, "X:STRLEN('http://a{b');", 0, 0 },       { 0, "\tX : C ;;; \r\n Y:O", 0, 0 },
        { 0, "\uFEFFX\u200B:\u00A0MA(C,\u00A05\u2060)\u00A0;\u3000Y\u3000:STRLEN('\u00A0')=2;", 0, 0 }
    };
    for (const auto& one : right)
        EXPECT_EQ (make (one.kind, one.source)->compile (nullptr, nullptr, nullptr), 0) << one.source;
}

TEST (FormulaCompiler, makesTheInstructionsThatFilesHold)
{
    const auto formula = make (0, "S:=0; FOR I=1 TO 3 DO S:=S+I; R:S;");
    // Nobody has called compile() here: getProgram() does it when needed.
    const auto program = formula->getProgram();
    ASSERT_NE (program, nullptr);
    std::vector<int> opcodes;
    for (const auto& one : program->code)
        opcodes.push_back (one.opcode);
    EXPECT_EQ (opcodes, (std::vector<int> { 65, 68, 65, 68, 67, 65, 44, 794, 768, 786, 67, 67, 31, 68, 773, 787, 769, 67, 68 }));
    EXPECT_EQ (program->code[8].operand, 17);
    EXPECT_EQ (program->code[16].operand, 4);
    // Instruction 18 stores the output R, instruction 1 the variable S; flagA tells the two apart.
    EXPECT_EQ (program->code[18].flagA(), 0);
    EXPECT_EQ (program->code[1].flagA(), 1);

    // "MA5:MA(C,5);" as another packer left it.
    const unsigned char packed[] = { 0x20, 0, 0, 0, 0xC8, 0xE3, 0x23, 0xC0, 0x1C, 0xD8, 0xE0, 0x29, 0x67, 0x33, 0x47, 0x20, 0x0F, 0xE8, 0x5E, 0x81, 0xC0, 0x21 };
    const auto average = make (0, "MA5:MA(C,5);")->getProgram();
    // The raw bytes of the program, 8 for each instruction.
    const std::string code (reinterpret_cast<const char*> (average->code.data()), average->code.size() * 8);
    // Only the unpacked result is compared, so pack() may choose other bytes than these as long as
    // unpack() can read both.
    EXPECT_EQ (CodePacker::unpack ({ reinterpret_cast<const char*> (packed), sizeof (packed) }), code);
    EXPECT_EQ (CodePacker::unpack (CodePacker::pack (code)), code);
    EXPECT_EQ (CodePacker::pack ({}), std::string (4, '\0'));

    std::string all;                                 // long enough for the tree to be rebuilt
    // Six characters of seven repeat over stretches of 100 places, the seventh is pseudo-random.
    // With a fixed seed and unsigned arithmetic that wraps, each run builds the same text.
    for (unsigned i = 0, seed = 1; i < 500'000; ++i, seed = seed * 1103515245u + 12345u)
        all += char (i % 7 == 0 ? seed >> 24 : i / 100);
    EXPECT_EQ (CodePacker::unpack (CodePacker::pack (all)), all);
}

TEST (FormulaCompiler, keepsHowOutputsAreDrawn)
{
    const auto formula = make (0, "A:C,COLORSTICK,COLOR00FF00,LINETHICK3; B:C,SHIFT300,PXDN5; D:C,COLORXYZ,LINETHICK0;");
    ASSERT_NE (formula->getProgram(), nullptr);
    const auto& outputs = formula->getOutputs();
    ASSERT_EQ (outputs.size(), 3u);
    // What is kept is not always the number typed: LINETHICK3 becomes 4, LINETHICK0 becomes -2 and
    // PXDN5 becomes -5. SHIFT300 is capped at 255. A colour that cannot be read gives 1 and does
    // not fail the compile, while an output without a colour has -1.
    EXPECT_EQ (outputs[0].line->style, 3);
    EXPECT_EQ (outputs[0].line->colour, 0x00FF00);
    EXPECT_EQ (outputs[0].line->thickness, 4.0f);
    EXPECT_EQ (outputs[1].line->style, 1);
    EXPECT_EQ (outputs[1].line->colour, -1);
    EXPECT_EQ (outputs[1].line->thickness, -5.0f);
    EXPECT_EQ (outputs[1].line->attributes[0], 255);
    EXPECT_EQ (outputs[2].line->colour, 1);
    EXPECT_EQ (outputs[2].line->thickness, -2.0f);
}

TEST (FormulaCompiler, takesParametersFromTheText)
{
    // INPUT may follow the first use of its names. N states only its default, so it gets the range
    // 0 to 100 and step 1.
    const auto formula = make (0, "X:MA(C,N); INPUT:N(5),M(10,1,100,2);");
    ASSERT_EQ (formula->compile (nullptr, nullptr, nullptr), 0);
    ASSERT_EQ (formula->getParams().size(), 2u);
    const auto& n = formula->getParams()[0];
    const auto& m = formula->getParams()[1];
    EXPECT_EQ (std::vector<float> ({ n.defaultValue, n.minimum, n.maximum, n.step }), (std::vector<float> { 5, 0, 100, 1 }));
    EXPECT_EQ (std::vector<float> ({ m.defaultValue, m.minimum, m.maximum, m.step }), (std::vector<float> { 10, 1, 100, 2 }));

    // A value that was set must survive another compile, although the text still says 5.
    formula->setParamValue (0, 7);
    formula->compile (nullptr, nullptr, nullptr);
    EXPECT_EQ (formula->getParams()[0].getValue(), 7);
}

TEST (FormulaCompiler, takesReferenceLinesFromTheText)
{
    CIndicator formula;
    formula.setSourceText ("REFLINE:-20,80.5; X:C;");
    ASSERT_EQ (formula.compile (nullptr, nullptr, nullptr), 0);
    EXPECT_EQ (formula.getReferenceLines(), (std::vector<float> { -20, 80.5f }));
    // The same object gets a new text, so the reference lines of the old one must be gone after
    // compiling.
    formula.setSourceText ("X:C;");
    ASSERT_EQ (formula.compile (nullptr, nullptr, nullptr), 0);
    EXPECT_TRUE (formula.getReferenceLines().empty());
}

TEST (FormulaErrors, tellLineAndText)
{
    const auto text = [] (int line, int code) { return compileErrorText (line, code).toStdString(); };
    EXPECT_EQ (text (2, 4), "行3, 语句缺少分号");
    EXPECT_EQ (text (0, 0), "编译通过");
    EXPECT_EQ (text (0, 60), "未知信息");
    EXPECT_EQ (text (0, 38), "行1, 非交易信号变量只能用\" := \"赋值");
}
