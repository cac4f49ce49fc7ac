/*
 * Checks how texts are found by key and language, how Korean particles are fitted to the word
 * before them, and how parcels get their names. Text rows are stored under the hash of their key,
 * so the helpers hash names in the same way the lookups do. Language and nickname are global
 * state, which the tests change freely and Dispose puts back.
 */
namespace Zorv.Game.Tests.Data;

[Collection("Static game data")]
public sealed class LocalizeTests : IDisposable
{
    private readonly TablesInMemory tables = new();
    /// <summary>
    /// Read when xUnit creates the instance, before the test body changes it, so Dispose can
    /// restore the value.
    /// </summary>
    private readonly Language language = GameSetting.Language;

    public void Dispose()
    {
        GameSetting.Language = language;
        ZorvAccount.Instance.AccountInfo.Nickname = "";
        tables.Dispose();
    }

    private static object Text(string key, string kr, string jp) => new { Key = XXHashService.CalculateHash(key), Kr = kr, Jp = jp };

    [Theory]
    [InlineData("BUTTON_OK", Language.Kr, "확인")]
    [InlineData("BUTTON_OK", Language.Jp, "")]
    [InlineData("LINES", Language.Kr, "A\nB\nC")]
    [InlineData("TWICE", Language.Kr, "from the scenario table")]
    [InlineData("GREETING", Language.Kr, "안녕")]
    [InlineData("GREETING", Language.Jp, "Minaさん")]
    [InlineData("NOWHERE", Language.Kr, "NOWHERE")]
    public void A_key_gives_the_text_of_the_language(string key, Language language, string expected)
    {
        ZorvAccount.Instance.AccountInfo.Nickname = "Mina";
        GameSetting.Language = Language.Kr;
        // An empty text in the chosen language stays empty, while an unknown key comes back as
        // itself. In "LINES" both the written \n and the lone backslash turn into line breaks.
        // "TWICE" stands in two tables, and the scenario table wins.
        tables.With("LocalizeCode", Text("BUTTON_OK", "확인", ""), Text("LINES", "A\\nB\\C", ""), Text("TWICE", "x", "x"),
            Text("GREETING", "안녕", "[USERNAME]さん"))
            .With("LocalizeScenario", Text("TWICE", "from the scenario table", "x"));
        var texts = tables.Load<LocalizeData>();
        // The language may change after the texts were loaded.
        GameSetting.Language = language;
        Assert.Equal(expected, texts.GetText(key));
        // A number without a row comes back as its digits, as an unknown name comes back as the
        // name.
        Assert.Equal("1234", texts.GetText(1234));
    }

    [Fact]
    public void Texts_load_again()
    {
        tables.With("LocalizeError", new { Key = XXHashService.CalculateHash("ServerFull"), Kr = "a", ErrorLevel = "Error" });
        var texts = tables.Load<LocalizeData>();
        // The second load meets keys that the first one already stored, and must neither fail on
        // them nor lose the error level.
        DataManager.ReloadDataFromAsset<LocalizeData>();
        Assert.True(texts.TryGetErrorLevel("ServerFull", out var level) && level == WebAPIErrorLevel.Error);
    }

    /// <summary>
    /// A final consonant takes 이, 을 or 은 and a vowel takes 가, 를 or 는. For (으)로 a final ㄹ counts as
    /// a vowel, so 길 gives 길로 but 집 gives 집으로. In (와)과 the bracketed form is the one for vowels,
    /// the reverse of the others. A Latin letter is treated as a vowel ending, and with no word
    /// before it the particle takes the bracketed form.
    /// </summary>
    [Theory]
    [InlineData("선생님(이)가", "선생님이")]
    [InlineData("학교(이)가", "학교가")]
    [InlineData("길(으)로", "길로")]
    [InlineData("집(으)로 A(을)를", "집으로 A를")]
    [InlineData("(은)는", "은")]
    [InlineData("물(와)과 차(와)과", "물과 차와")]
    public void Korean_particles_follow_the_word_before(string text, string expected)
    {
        GameSetting.Language = Language.Kr;
        Assert.Equal(expected, new LocalizeInBuildData().ReplacePostposition(text));
        GameSetting.Language = Language.Jp;
        // In other languages the marks are left exactly as written.
        Assert.Equal(text, new LocalizeInBuildData().ReplacePostposition(text));
    }

    [Theory]
    [InlineData(ParcelType.Currency, 1, "Coins")]
    [InlineData(ParcelType.Equipment, 7, "Own gear")]
    [InlineData(ParcelType.Equipment, 8, "Cap")]
    [InlineData(ParcelType.LocationExp, 5, "Library")]
    [InlineData(ParcelType.IdCardBackground, 7, "Dusk")]
    [InlineData(ParcelType.Recipe, 3, "A recipe")]
    [InlineData(ParcelType.Item, 404, "")]
    public void Things_are_named_through_their_rows(ParcelType type, long id, string expected)
    {
        GameSetting.Language = Language.Kr;
        static object Name(uint key, string name) => new { Key = key, NameKr = name };
        tables.With("Currency", new { CurrencyType = "Gold", LocalizeEtcId = 1u })
            .With("Equipment", new { Id = 7L, LocalizeEtcId = 2u }, new { Id = 8L, LocalizeEtcId = 2u })
            .With("CharacterGear", new { Id = 7L, LocalizeEtcId = 3u })
            .With("LocalizeEtc", Name(1, "Coins"), Name(2, "Cap"), Name(3, "Own gear"),
                Name(XXHashService.CalculateHash("LocationExp_05"), "Library"),
                Name(XXHashService.CalculateHash("IdCardBackground_7"), "Dusk"), Name(XXHashService.CalculateHash("Recipe"), "A recipe"));
        // GetName goes from the parcel to its row and from there to the text, so the tables that
        // hold the rows are loaded before it is asked.
        tables.Load<CurrencyData>();
        tables.Load<EquipmentItemData>();
        tables.Load<GearData>();
        tables.Load<ItemData>();
        tables.Load<FriendData>();
        Assert.Equal(expected, tables.Load<LocalizeEtcData>().GetName(type, id));
    }
}
