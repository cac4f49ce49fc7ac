/*
 * Pins how data becomes text or bytes and comes back: JSON with its presets and type names, CSV,
 * Base32, gzip, hashes, checksums, paths and ciphers. Most tests write a value, read it again and
 * compare; others fix an exact text or a refusal, because stored data and the other side of a
 * connection depend on the form. The small classes nested here serve only as samples, and their
 * initial values matter to the results.
 */
using System.ComponentModel;
using Newtonsoft.Json;
using Newtonsoft.Json.Serialization;

namespace Zorv.Game.Tests.Core;

public class TextTests
{
    /// <summary>
    /// The initial values tell apart a member that was left alone, one that was set and one that
    /// was filled with a default: Text starts as "set", Items holds a 1, and Five repeats its
    /// declared default.
    /// </summary>
    public class Plain
    {
        public int Number { get; set; }
        public bool Flag { get; set; }
        public string? Text { get; set; } = "set";
        [DefaultValue(5)] public int Five { get; set; } = 5;
        [OmitEmpty] public List<int> Items { get; set; } = [1];
        public Vec2 Place { get; set; }
        public BasisPoint Rate { get; set; }
        public DateTime Date { get; set; }
    }

    [Fact]
    public void Presets_differ_in_what_they_leave_out()
    {
        // Nothing is left to write: null and default values are dropped, Five equals its declared
        // default, and the empty list goes because of OmitEmpty.
        var empty = new Plain { Text = null, Items = [] };
        Assert.Equal("{}", JsonService.SerializePlainObject(empty));
        var full = JsonService.SerializePlainObjectDefaultValueInclude(empty);
        Assert.All(["\"Number\":0", "\"Flag\":false", "\"Text\":null", "\"Items\":[]"], part => Assert.Contains(part, full));
        // A null in the text is passed over, so the initial "set" survives, and the unknown member
        // is skipped.
        Assert.Equal("set", JsonService.DeserializePlainObject<Plain>("""{"Text":null,"Unknown":{"a":1}}""")!.Text);
        // This preset fills missing members with their defaults even over initial values: Five
        // gets the declared 5, while the list that began as [1] becomes null.
        var populated = JsonService.DeserializePlainObjectPopulateDefaultValue<Plain>("{}")!;
        Assert.Equal((5, null), (populated.Five, populated.Items));
    }

    [Fact]
    public void Values_come_back()
    {
        var text = JsonService.SerializePlainObject(new Plain
        {
            Rate = new BasisPoint(15000),
            Place = new Vec2(1.5f, -2),
            Date = new DateTime(2024, 3, 11, 4, 0, 0)
        });
        Assert.Contains("""{"rawValue":15000}""", text);
        var back = JsonService.DeserializePlainObject<Plain>(text)!;
        Assert.Equal((15000, new Vec2(1.5f, -2), new DateTime(2024, 3, 11, 4, 0, 0)), (back.Rate.RawValue, back.Place, back.Date));
        // The constructor has already put a 1 into the list, and the reader adds the 1 from the
        // text to that list instead of replacing it. A collection with initial content therefore
        // grows on each round trip.
        Assert.Equal([1, 1], back.Items);
    }

    /// <summary>
    /// The offset is dropped, not applied: all three texts must give four o'clock as written,
    /// whatever time zone the machine is in.
    /// </summary>
    [Theory]
    [InlineData("2024-03-11T04:00:00")]
    [InlineData("2024-03-11T04:00:00Z")]
    [InlineData("2024-03-11T04:00:00+09:00")]
    public void Dates_keep_the_servers_clock(string text) =>
        Assert.Equal(new DateTime(2024, 3, 11, 4, 0, 0), JsonService.DeserializePlainObject<Plain>($$"""{"Date":"{{text}}"}""")!.Date);

    /// <summary>
    /// Applying the offsets would push both dates out of the range of DateTime: nine hours before
    /// the first moment, five after the last. A bare number is no date and is refused.
    /// </summary>
    [Fact]
    public void Never_and_forever_may_carry_an_offset()
    {
        static DateTime Read(string value) => JsonService.DeserializePlainObject<Plain>($$"""{"Date":{{value}}}""")!.Date;
        Assert.Equal(DateTime.MinValue, Read("\"0001-01-01T00:00:00+09:00\""));
        Assert.Equal(DateTime.MaxValue, Read("\"9999-12-31T23:59:59.9999999-05:00\""));
        Assert.Throws<Newtonsoft.Json.JsonSerializationException>(() => Read("5"));
    }

    /// <summary>
    /// The last name carries its class as the argument of a list, so the check must go into generic
    /// arguments and not stop at the outer name.
    /// </summary>
    [Theory]
    [InlineData("System.Diagnostics.Process, System")]
    [InlineData("Zorv.Core.Circle, Tessaline")]
    [InlineData("System.Collections.Generic.List`1[[System.IO.FileInfo, mscorlib]], mscorlib")]
    public void Json_names_only_listed_classes(string name) =>
        Assert.ThrowsAny<JsonException>(() => JsonService.DeserializeClass<object>($$"""{"$type":"{{name}}"}"""));

    /// <summary>Each level would become a class of the runtime's, slower than the last.</summary>
    [Fact]
    public void Names_within_names_end_early()
    {
        var name = "System.Int32";
        for (var i = 0; i < 2000; i++)
            name = $"System.Collections.Generic.List`1[[{name}, mscorlib]]";
        // The innermost exception must mention the depth, which shows that the nesting ended it
        // and not an unlisted name.
        var refusal = Assert.ThrowsAny<JsonException>(() => JsonService.DeserializeClass<object>($$"""{"$type":"{{name}}, mscorlib"}"""));
        Assert.Contains("deeper", refusal.GetBaseException().Message);
    }

    /// <summary>A text that names classes names them at every depth, so a record can travel so only with all that it holds.</summary>
    [Fact]
    public void What_a_listed_class_holds_is_listed_too()
    {
        var preset = JsonService.DataWithAbstractClassSerializeSetting;
        // Names are gathered and sorted, so a failure shows all the gaps at once and in a steady
        // order.
        var missing = new SortedSet<string>();
        var seen = new HashSet<Type>();
        // The walk starts from the listed classes that carry the attribute, themselves or by
        // inheritance, and follows what they can hold. Each entry remembers the member that led to
        // it, for the message alone.
        var open = new Stack<(Type Type, string Where)>(WireTypes.Listed.Where(static type =>
            type.IsDefined(typeof(WireNamespaceAttribute), true)).Select(static type => (type, "")));
        while (open.TryPop(out var next))
        {
            var type = Nullable.GetUnderlyingType(next.Type) ?? next.Type;
            // Object tells nothing about its content, a converter writes its type in its own way,
            // and the set of seen types ends cycles such as a class that holds itself.
            if (type == typeof(object) || preset.Converters.Any(converter => converter.CanConvert(type)) || !seen.Add(type))
                continue;
            var contract = preset.ContractResolver!.ResolveContract(type);
            // Collections pass their own origin on to their elements, so the message still names
            // the member that holds the list or table.
            if (contract is JsonArrayContract list)
                open.Push((list.CollectionItemType!, next.Where));
            if (contract is JsonDictionaryContract table)
                open.Push((table.DictionaryValueType!, next.Where));
            if (contract is JsonObjectContract record)
            {
                // A member declared as a base class may hold any class derived from it, so each of
                // those in the same assembly is walked too. The type itself is among them and is
                // skipped as already seen.
                foreach (var derived in type.Assembly.GetTypes().Where(type.IsAssignableFrom))
                    open.Push((derived, next.Where));
                foreach (var member in record.Properties.Where(static member => !member.Ignored))
                    open.Push((member.PropertyType!, $"{type.Name}.{member.PropertyName}"));
            }
            // Both kinds of contract are held to the two conditions after them. An abstract type
            // is not asked for, since no instance has exactly that type and its name is not
            // written.
            if (contract is JsonObjectContract or JsonDictionaryContract && !type.IsAbstract && !ComesBack(type))
                missing.Add($"{type.Name} of {next.Where}");
        }
        Assert.True(missing.Count == 0, string.Join('\n', missing));

        // A type counts as listed when the binder turns it into a name and that name back into the
        // same type. Only the binder's own refusal means no; other exceptions fail the test.
        static bool ComesBack(Type type)
        {
            try
            {
                WireTypes.Binder.BindToName(type, out var module, out var name);
                return WireTypes.Binder.BindToType(module, name!) == type;
            }
            catch (JsonSerializationException)
            {
                return false;
            }
        }
    }

    /// <summary>
    /// Each row adds one byte. Five bytes are 40 bits and fill eight characters of five bits, so
    /// only the empty text and "fooba" need no padding.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("f", "MY======")]
    [InlineData("fo", "MZXQ====")]
    [InlineData("foo", "MZXW6===")]
    [InlineData("foob", "MZXW6YQ=")]
    [InlineData("fooba", "MZXW6YTB")]
    [InlineData("foobar", "MZXW6YTBOI======")]
    public void Base32_goes_both_ways(string plain, string encoded)
    {
        var data = System.Text.Encoding.ASCII.GetBytes(plain);
        Assert.Equal((encoded, encoded.TrimEnd('=')), (Base32.ToBase32String(data, true), Base32.ToBase32String(data, false)));
        // Reading must accept small letters, blanks around the text and one padding sign too many.
        Assert.Equal(data, Base32.FromBase32String($" {encoded.ToLowerInvariant()}= "));
        // The digit 1 is not in the alphabet. The padding is trimmed first, so that the digit
        // follows the data directly.
        Assert.Equal("Illegal character: `1`",
            Assert.Throws<FormatException>(() => Base32.FromBase32String(encoded.TrimEnd('=') + "1")).Message);
    }

    [Fact]
    public void Hashes_of_names()
    {
        // An empty or null text gives 0, whereas an empty byte array gives the hash of no bytes;
        // the two must not be merged.
        Assert.Equal((0u, 0ul), (XXHashService.CalculateHash(""), XXHashService.CalculateHash64((string?)null)));
        Assert.Equal(0x02CC5D05u, XXHashService.CalculateHash([]));
        Assert.Equal(776420974u, XXHashService.CalculateHash("Barrier"));
        // Texts are hashed as UTF-8. Each of these syllables takes three bytes, so 1200 bytes also
        // try a long input.
        Assert.Equal(XXHashService.CalculateHash(System.Text.Encoding.UTF8.GetBytes(new string('가', 400))),
            XXHashService.CalculateHash(new string('가', 400)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("Plain")]
    [InlineData("한국어 と 日本語 🎈")]
    public void Gzip_text_comes_back(string text) => Assert.Equal(text, GzipCompressService.Decompress(GzipCompressService.Compress(text)));

    [Fact]
    public void A_count_that_lies_is_refused()
    {
        var bytes = Convert.FromBase64String(GzipCompressService.Compress("small"));
        // The bytes start with the length as a little-endian integer. Raising it from 5 to 7
        // yields two zero characters at the end, as the missing bytes stay zero.
        bytes[0] = 7;
        Assert.Equal("small\0\0", GzipCompressService.Decompress(Convert.ToBase64String(bytes)));
        // The highest byte lifts the count to 2130706439, which must be refused.
        bytes[3] = 0x7F;
        Assert.Throws<InvalidDataException>(() => GzipCompressService.Decompress(Convert.ToBase64String(bytes)));
    }

    /// <summary>
    /// The header promises 60 million bytes, but the zeros after it are no gzip data. Decompress
    /// must fail before reserving that much, and the two million allowed leave room for decoding
    /// the Base64 text.
    /// </summary>
    [Fact]
    public void A_large_count_before_rubbish_takes_no_room()
    {
        var bytes = new byte[1 << 16];
        System.Buffers.Binary.BinaryPrimitives.WriteInt32LittleEndian(bytes, 60_000_000);
        var text = Convert.ToBase64String(bytes);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.ThrowsAny<Exception>(() => GzipCompressService.Decompress(text));
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2_000_000);
        // The other side of the same rule: 488890 characters must still come back whole, however
        // the buffer is sized.
        var large = string.Concat(Enumerable.Range(0, 100_000));
        Assert.Equal(large, GzipCompressService.Decompress(GzipCompressService.Compress(large)));
    }

    [Fact]
    public void Checksums_read_the_whole_file()
    {
        var path = Path.GetTempFileName();
        File.WriteAllBytes(path, new byte[10000]);
        // The 100 passed along must not change the result for a file of 10000 bytes.
        Assert.Equal(CRCService.Compute(path), CRCService.Compute(path, 100L));
        // This is the well-known check value of CRC-32 for these nine digits.
        Assert.Equal(0xCBF43926, CRCService.Compute("123456789"u8.ToArray()));
        File.Delete(path);
        Assert.Equal(CRCResult.FileNotExists, CRCService.Compare(path, 0));
    }

    public class Row
    {
        public string? Name { get; set; }
        public int Count { get; set; }
        public long Big { get; set; }
        public bool Yes { get; set; }
        [CsvIgnore] public int Hidden { get; set; }
    }

    /// <summary>
    /// The names hold what CSV treats specially: separators, quotes, a leading comment sign, outer
    /// blanks and a line break inside a field. The second row leaves the other columns at their
    /// defaults.
    /// </summary>
    [Theory]
    [InlineData("plain")]
    [InlineData("a,b")]
    [InlineData("say \"hi\", twice")]
    [InlineData("# no comment")]
    [InlineData(" blanks ")]
    [InlineData("two\nlines")]
    public void Csv_comes_back(string name)
    {
        var rows = CsvConvert.Deserialize<Row>(
            CsvConvert.Serialize<Row>([new Row { Name = name, Count = -5, Big = 1L << 40, Yes = true }, new Row { Name = name }]));
        Assert.Equal([(name, -5, 1L << 40, true), (name, 0, 0, false)], rows.Select(r => (r.Name!, r.Count, r.Big, r.Yes)));
    }

    [Fact]
    public void A_list_is_written_as_its_records()
    {
        // Passing a list must write its elements, not the properties of the list object; an array
        // gives the same text and a single object one record. Hidden stays out because of its
        // attribute.
        List<Row> rows = [new() { Name = "a" }, new() { Name = "b" }];
        Assert.Equal("Name,Count,Big,Yes\na,0,0,False\nb,0,0,False", CsvConvert.Serialize(rows));
        Assert.Equal(CsvConvert.Serialize(rows), CsvConvert.Serialize(rows.ToArray(), ""));
        Assert.Equal("Name,Count,Big,Yes\na,0,0,False", CsvConvert.Serialize(rows[0]));
    }

    public record Line(string? Text)
    {
        public Line() : this("")
        {
        }
    }

    /// <summary>
    /// With one column an empty value can leave an empty line, which the reader must not skip, not
    /// even at the end. Null and empty are written alike, so null comes back as "".
    /// </summary>
    [Fact]
    public void A_record_of_one_empty_column_comes_back()
    {
        Line[] lines = [new("a"), new(null), new("b"), new(null)];
        Assert.Equal(["a", "", "b", ""], CsvConvert.Deserialize<Line>(CsvConvert.Serialize(lines)).Select(line => line.Text));
    }

    public class Derived : Plain
    {
        public int Own { get; set; }
    }

    [Fact]
    public void Members_of_the_base_come_first()
    {
        // The list runs from the class itself up to object, while the resolver below writes the
        // other way, the base class's members first.
        Assert.Equal([typeof(Derived), typeof(Plain), typeof(object)], typeof(Derived).BaseTypesAndSelf());
        var text = JsonService.Serialize(new Derived { Own = 1 },
            new() { ContractResolver = JsonService.BaseFirstContractResolver.Instance });
        Assert.True(text.IndexOf("Date", StringComparison.Ordinal) < text.IndexOf("Own", StringComparison.Ordinal), text);
        Assert.Throws<ArgumentNullException>(() => JsonService.DeserializeClass<Plain>(null!));
    }

    /// <summary>
    /// The name shows which constructor ran: only the private one gives "made".
    /// </summary>
    public sealed class Sheet : Asset
    {
        public Sheet(string name) => Name = name;
        private Sheet() : this("made") { }
        public int Pages { get; set; }
    }

    [Fact]
    public void Assets_are_made_by_the_engine()
    {
        var sheet = JsonService.Deserialize<Sheet>("""{"Pages":3}""", new() { ContractResolver = new DataAssetContractResolver() })!;
        Assert.Equal(("made", 3), (sheet.Name, sheet.Pages));
    }

    [Fact]
    public void Paths_join()
    {
        // Empty parts are dropped and backslashes become slashes.
        Assert.Equal("a/b/c", PathHelper.Combine("a", "", "b\\c"));
        // A part that starts with a slash discards what came before it, and its closing slash is
        // not doubled.
        Assert.Equal("/x/y", PathHelper.Combine("a", "/x/", "y"));
        // The extension may come with or without its dot; an empty one still leaves the dot.
        Assert.Equal((PathHelper.CombineFileName("f", "bytes"), "f."),
            (PathHelper.CombineFileName("f", ".bytes"), PathHelper.CombineFileName("f", "")));
    }

    [Fact]
    public void Enumeration_names_in_texts()
    {
        // Blanks, letter case and the empty entry are tolerated. Monday stands twice in the
        // result, so it is a sequence and not a set.
        Assert.Equal([WeekDay.Monday, WeekDay.Sunday, WeekDay.Monday],
            EnumExtenstions.CSVToEnums<WeekDay>(" Monday,sunday,,Sunday ,1,Monday"));
        // Only which values occur matters here, not how often.
        Assert.True(EnumerableService.AreEqual([1, 1, 2], [1, 2, 2]));
    }

    [Fact]
    public void Enciphered_texts_come_back()
    {
        var cipher = StringCipher.Encrypt("비밀", "phrase");
        // Encrypting the same text twice must differ, yet the phrase alone has to be enough to
        // read it back.
        Assert.NotEqual(cipher, StringCipher.Encrypt("비밀", "phrase"));
        Assert.Equal("비밀", StringCipher.Decrypt(cipher, "phrase"));
        byte[] key = new byte[16], sealedBytes = CryptLogicHolder.EncodeAndAttachHashTail([1, 2, 3], key);
        Assert.Equal([1, 2, 3], CryptLogicHolder.CutHashTailAndDecode(sealedBytes, key));
        // The last 16 bytes are the hash tail, which the check takes as Base64.
        Assert.True(CryptLogicHolder.HasValidHashValue(sealedBytes, key, Convert.ToBase64String(sealedBytes[^16..])));
    }
}
