/*
 * Checks the JSON parser by its results, by its answer to each character and by how it takes deep
 * or corrupted text. Results are compared as text after convertRPCValueToJSONString has written
 * them, so these tests lean on the writer too. Where a parser goes on to another text, reset()
 * comes first, as it drops both a finished value and an error.
 */
#include "foundation/text/json/JSONParser.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "foundation/text/json/json.h"
#include "support/corruption.h"

/// Gives the answer to each character, such as "110".
static std::string answersTo(std::string_view text, JSONParser& parser) {
    std::string answers;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // The parser also gets the next character, or a zero at the end, because a number has no
        // closing mark: in "12" the "1" is answered with 1 as "2" follows, and the "2" with 0. The
        // digits stand for 0 complete, 1 more needed and 2 syntax error.
        answers += std::to_string(parser.parse(text[i], i + 1 < text.size() ? text[i + 1] : '\0'));
    }
    return answers;
}

static std::string written(const IRPCValue* value) {
    return value ? convertRPCValueToJSONString(*value, true) : "no value";
}

TEST(JSONParser, ReadsValues) {
    // Numbers out of range stop at the nearest limit: 9223372036854775808 is one too many and
    // becomes ...807, and 1e999 becomes the largest double. Unfinished numbers such as "-" or
    // "2e-" read as 0. Members of objects come out sorted by name. The last case gives its length
    // of 7, since its zero bytes, which the parser skips like spaces, would otherwise end the
    // text.
    const struct {
        std::string_view text;
        IRPCValue::Type type;
        const char* value;
    } cases[] = {
        {"null", IRPCValue::Null, "null"},
        {"true", IRPCValue::Boolean, "true"},
        {"false", IRPCValue::Boolean, "false"},
        {"12", IRPCValue::Integer, "12"},
        {"007", IRPCValue::Integer, "7"},
        {"-9223372036854775808", IRPCValue::Integer, "-9223372036854775808"},
        {"9223372036854775808", IRPCValue::Integer, "9223372036854775807"},
        {"-99999999999999999999", IRPCValue::Integer, "-9223372036854775808"},
        {"-", IRPCValue::Integer, "0"},
        {"1.", IRPCValue::Double, "1"},
        {".5", IRPCValue::Double, "0.5"},
        {"1e5", IRPCValue::Double, "100000"},
        {"-2.5E-3", IRPCValue::Double, "-0.0025"},
        {"1e999", IRPCValue::Double, "1.79769e+308"},
        {"-1e999", IRPCValue::Double, "-1.79769e+308"},
        {"1e-999", IRPCValue::Double, "0"},
        {".", IRPCValue::Double, "0"},
        {"-.", IRPCValue::Double, "0"},
        {"2e-", IRPCValue::Double, "0"},
        {"[]", IRPCValue::Array, "[]"},
        {" [ 1 , [ ] ,\t-,1.5e ]\r\n", IRPCValue::Array, "[1,[],0,0]"},
        {"{}", IRPCValue::Object, "{}"},
        {R"( { "b" : 1 , "a":[1,2.5], "":{}, "ab":null } )", IRPCValue::Object,
         R"({"":{},"a":[1,2.5],"ab":null,"b":1})"},
        {{"\0[\0007\0]\0", 7}, IRPCValue::Array, "[7]"},
    };
    for (const auto& [text, type, value] : cases) {
        SCOPED_TRACE(text);
        JSONParser parser;
        EXPECT_EQ(parser.parse(text), IJSONParser::ValueComplete);
        ASSERT_TRUE(parser.getResult());
        EXPECT_EQ(parser.getResult()->getType(), type);
        EXPECT_EQ(written(parser.getResult()), value);
    }
}

TEST(JSONParser, ReadsStrings) {
    const struct {
        const char* text;
        std::string value;
    } cases[] = {
        {R"("")", ""},
        {R"("\"\\\/\b\f\n\r\t\x")", "\"\\/\b\f\n\r\tx"},
        {"\"raw \t\n \xC3\xA9 \xFF\"", "raw \t\n \xC3\xA9 \xFF"},
        {R"("\u0041\u00e9\u20AC")", "A\xC3\xA9\xE2\x82\xAC"},
        {R"("\uD83D\uDE00")", "\xED\xA0\xBD\xED\xB8\x80"},
        {R"("a\u0000b\uD800\uFFFF")", "ab??"},
        {R"("\u00g1")", "\xCC\x81"},  // "g" counts as 48
    };
    for (const auto& [text, value] : cases) {
        SCOPED_TRACE(text);
        JSONParser parser;
        EXPECT_EQ(parser.parse(text), IJSONParser::ValueComplete);
        const auto result = parser.stealResult();
        ASSERT_TRUE(result);
        // Must hold before the cast below, which does not check the type itself.
        ASSERT_EQ(result->getType(), IRPCValue::String);
        EXPECT_EQ(static_cast<StringValue&>(*result).value, value);
        // Stealing moved the value out, so the parser has none left.
        EXPECT_FALSE(parser.getResult());
    }
}

TEST(JSONParser, AnswersEachCharacter) {
    // After a syntax error the later characters are refused as well, and no value is kept. A
    // finished value is different: in "truexe " it is complete at the first "e", and the errors
    // after it leave it in place.
    const struct {
        const char* text;
        const char* answers;
        const char* value;
    } cases[] = {
        {"[1,2]", "11110", "[1,2]"},
        {"[1,]2", "11122", "no value"},
        {R"({"a":1,})", "11111112", "no value"},
        {R"({"a":1,"a":2})", "1111111111122", "no value"},
        {"{1}", "122", "no value"},
        {R"({"a" 1})", "1111122", "no value"},
        {"[1 2]", "11122", "no value"},
        {"true ", "11100", "true"},
        {"truexe ", "1110222", "true"},
        {"tr ue", "11222", "no value"},
        {"12-", "112", "no value"},
        {"1.2.3", "11122", "no value"},
        {"]x 1", "2210", "1"},  // still waits for a value
    };
    for (const auto& [text, answers, value] : cases) {
        SCOPED_TRACE(text);
        JSONParser parser;
        EXPECT_EQ(answersTo(text, parser), answers);
        EXPECT_EQ(written(parser.getResult()), value);
        parser.reset();
        EXPECT_FALSE(parser.getResult());
        // Neither an error nor a finished value may affect the next text after a reset.
        EXPECT_EQ(answersTo("[7]", parser), "110");
    }
}

TEST(JSONParser, RefusesTooDeepNesting) {
    const auto nested = [](int depth) { return std::string(depth, '[') + "1" + std::string(depth, ']'); };
    JSONParser parser;
    // 256 levels are the most that is accepted; the next check shows that one more is refused.
    EXPECT_EQ(parser.parse(nested(256)), IJSONParser::ValueComplete);
    EXPECT_EQ(written(parser.getResult()), nested(256));
    parser.reset();
    EXPECT_EQ(parser.parse(nested(257)), IJSONParser::SyntaxError);
    EXPECT_FALSE(parser.getResult());
    // The third opening leaves two levels open each time and closes an empty array in between, so
    // the depth has to be counted down as well as up.
    for (const char* opening : {"[", "{\"a\":", "[{\"a\":[],\"b\":"}) {
        std::string text;
        for (int i = 0; i < 100'000; ++i) text += opening;
        parser.reset();
        EXPECT_EQ(parser.parse(text), IJSONParser::SyntaxError);
    }
}

/// All values of a text in which several may follow each other. `feed` takes some characters off the front.
template <class Feed>
static std::vector<std::string> readAll(JSONParser& parser, JSONInput input, Feed feed) {
    std::vector<std::string> values;
    // Ends only because each call of `feed` takes at least one character off `input`, which it
    // gets by reference.
    while (!input.empty()) {
        const auto answer = feed(parser, input);
        if (answer == IJSONParser::ValueComplete) values.push_back(written(parser.stealResult().get()));
        // Needed after a complete value too, as the parser would refuse the start of another one.
        if (answer != IJSONParser::MoreNeeded) parser.reset();
    }
    // The text may end inside a value, whose beginning must not leak into the next text.
    parser.reset();
    return values;
}

TEST(JSONParser, ReadsCorruptedTextAlikeInOnePieceAndByCharacters) {
    const std::string text =
        R"( {"id":17,"jsonrpc":"2.0","result":[true,false,null,{"name":"Z\u00fcrich \"N\"",)"
        R"("at":[8.5417,-47.4e0,.5,1E+2],"empty":[{},[]]}],"error":null} [1,[2,[3]]] "next" 5 )";
    const auto whole = [](JSONParser& parser, JSONInput& input) { return parser.parse(input); };
    const auto byCharacter = [](JSONParser& parser, JSONInput& input) {
        // Taken in a statement of its own, because the order in which arguments are evaluated is
        // not fixed and next() must look behind this character.
        const char ch = input.take();
        return parser.parse(ch, input.next());
    };
    JSONParser parser;  // used on, as nothing may be left in it
    std::mt19937 random(1);
    std::size_t valueCount = 0;
    for (int i = 0; i < 10'000; ++i) {
        const std::string corrupted = corrupt(text, random);
        const std::vector<char> bytes(corrupted.begin(), corrupted.end());  // nothing readable behind them
        const JSONInput input(std::string_view(bytes.data(), bytes.size()));
        const auto values = readAll(parser, input, whole);
        ASSERT_EQ(values, readAll(parser, input, byCharacter)) << corrupted;
        // Whatever was read from corrupted text must be written as JSON that the parser accepts
        // again.
        for (const std::string& value : values) {
            ASSERT_EQ(parser.parse(value), IJSONParser::ValueComplete) << value;
            parser.reset();
        }
        valueCount += values.size();
    }
    // The intact text holds four values; more than one on average must survive the corruption, or
    // the comparison would prove little.
    EXPECT_GT(valueCount, 10'000u);
}
