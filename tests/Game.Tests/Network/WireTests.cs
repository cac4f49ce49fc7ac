/*
 * Pins the JSON of requests and answers and the substitution of protocol numbers, both of which
 * the other side must read in the same way. The JSON tests go through JsonService and compare
 * exact text or the objects read from it. The number tests use the shared ProtocolConverter, whose
 * result depends on the checksum's remainder by 99 and on the protocol.
 */
using Newtonsoft.Json.Linq;

namespace Zorv.Game.Tests.Network;

public class WireTests
{
    [Fact]
    public void A_request_leaves_out_what_is_not_set()
    {
        Assert.Equal("""{"Protocol":24000,"Resendable":true}""", JsonService.SerializePlainObject(new AcademyGetInfoRequest()));

        var stamped = JObject.Parse(JsonService.SerializePlainObject(new AcademyGetInfoRequest
        {
            Resendable = false,
            SessionKey = new SessionKey { AccountServerId = 7, ZorvToken = "t" },
        }));
        // AccountId was not set here; it is taken from the session key.
        Assert.Equal(7, (long?)stamped["AccountId"]);
        Assert.Equal(7, (long?)stamped["SessionKey"]!["AccountServerId"]);
        // False counts as not set, so the key goes away instead of being written as false.
        Assert.False(stamped.ContainsKey("Resendable"));
    }

    [Fact]
    public void Hashes_name_the_call_and_count_up()
    {
        var first = RequestPacket.CreateHash((int)Protocol.Academy_GetInfo);
        var second = RequestPacket.CreateHash((int)Protocol.Common_Cheat);
        Assert.Equal(24000, first >> 32);
        // The upper 32 bits hold the protocol and the lower ones the count. Common_Cheat is -9999,
        // which reads as 4294967296 - 9999 = 4294957297 without a sign; shifting as ulong keeps
        // the sign from spreading.
        Assert.Equal(4294957297, (long)((ulong)second >> 32));
        Assert.True((uint)second > (uint)first);
    }

    [Fact]
    public void An_error_answer_keeps_the_code_of_its_class()
    {
        // The text brings code 5 and protocol 1. The ban packet keeps its own values against both,
        // while the plain error packet takes the 5.
        const string text = """{"ErrorCode":5,"BanReason":"cheating","Protocol":1}""";
        var ban = JsonService.DeserializeClass<AccountBanErrorPacket>(text)!;
        Assert.Equal((WebAPIErrorCode.AccountBanned, "cheating", Protocol.Error), (ban.ErrorCode, ban.BanReason, ban.Protocol));
        Assert.Equal(5, (int)JsonService.DeserializeClass<ErrorPacket>(text)!.ErrorCode);
    }

    [Fact]
    public void Debuffs_travel_under_their_lower_case_name()
    {
        var request = new RaidBattleUpdateRequest();
        // The first letter is left out of the search so that it would find the key in either case.
        Assert.DoesNotContain("ebuffs", JsonService.SerializePlainObject(request));
        request.InitList([new DebuffDescription(7, "effect", "group", 1, 30, default, 90)]);
        var text = JsonService.SerializePlainObject(request);
        Assert.Contains("\"playerDebuffs\":[{", text);
        Assert.Equal(request.Debuffs, JsonService.DeserializePlainObject<RaidBattleUpdateRequest>(text)!.Debuffs);
    }

    /// <summary>
    /// A kind may come as a name in any case or as a number. An unknown kind gives no save, and the
    /// ticks behind it must still be read, which shows that the reader skipped the whole object.
    /// </summary>
    [Theory]
    [InlineData("\"Conquest\"", typeof(ConquestStageSaveDB))]
    [InlineData("\"weekdungeon\"", typeof(WeekDungeonSaveDB))]
    [InlineData("4", typeof(EventContentMainStageSaveDB))]
    [InlineData("10", null)]
    [InlineData("\"no such kind\"", null)]
    public void A_save_is_read_as_its_kind(string kind, Type? record)
    {
        var answer = JsonService.DeserializePlainObject<ContentSaveGetResponse>(
            $$"""{"HasValidData":true,"ContentSaveDB":{"ContentType":{{kind}},"StageUniqueId":5},"ServerTimeTicks":9}""")!;
        Assert.Equal(record, answer.ContentSaveDB?.GetType());
        Assert.Equal(record == null ? null : 5, answer.ContentSaveDB?.StageUniqueId);
        Assert.Equal(9, answer.ServerTimeTicks);
    }

    /// <summary>
    /// Responses holds a single object here; it must not throw, nor keep the field behind it from
    /// being read.
    /// </summary>
    [Fact]
    public void A_login_answer_of_unknown_shape_is_passed_over() =>
        Assert.Equal(3, JsonService.DeserializePlainObject<AccountLoginSyncResponse>(
            """{"Responses":{"Protocol":20000},"FriendCount":3}""")!.FriendCount);

    /// <summary>Every checksum of one remainder gives the same numbers, and no two calls or remainders share one.</summary>
    [Fact]
    public void Substituted_numbers_are_unique_and_lead_back()
    {
        var known = Enum.GetValues<Protocol>().Select(protocol => (int)protocol).ToHashSet();
        var seen = new HashSet<int>();
        var converter = ProtocolConverter.Instance;
        for (var remainder = 0u; remainder < 99; remainder++)
            foreach (var protocol in Enum.GetValues<Protocol>())
            {
                var number = converter.TypeConversion(remainder, protocol);
                Assert.True(converter.TryRestore(remainder, number, out var restored) && restored == protocol,
                    $"{protocol} under {remainder}");
                // Numbers that stay as they are do not count. A substituted one must lie above the
                // highest real protocol, so that it cannot be taken for another call, and must not
                // have come up under any remainder before.
                if (number != (int)protocol)
                    Assert.True(seen.Add(number) && number > known.Max(), $"{protocol} under {remainder}: {number}");
            }
        Assert.Equal(0, seen.Count % 99);
        // Each substituted protocol adds 99 numbers, one for each remainder, so the division gives
        // how many are substituted: all but 39.
        Assert.Equal(known.Count - 39, seen.Count / 99);
        Assert.DoesNotContain(converter.TypeConversion(5, Protocol.System_Version), known);
    }

    /// <summary>
    /// Read as a signed number, 4294967197 would be -99 with remainder 0, but unsigned it leaves 4;
    /// likewise 2147483648 is 99 * 21691754 + 2.
    /// </summary>
    [Theory]
    [InlineData(198u, 0u)]
    [InlineData(2147483648u, 2u)]
    [InlineData(4294967197u, 4u)]
    [InlineData(uint.MaxValue, 3u)]
    public void Checksums_count_without_a_sign(uint checksum, uint remainder) =>
        Assert.Equal(ProtocolConverter.Instance.TypeConversion(remainder, Protocol.Academy_GetInfo),
            ProtocolConverter.Instance.TypeConversion(checksum, Protocol.Academy_GetInfo));

    /// <summary>
    /// The cast to Protocol is not checked by the language, so numbers without a member can get
    /// here; these come back unchanged, even at both ends of int.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(6)]
    [InlineData(4006)]
    [InlineData(50000)]
    [InlineData(-9999)]
    [InlineData(int.MaxValue)]
    [InlineData(int.MinValue)]
    public void Other_numbers_stay(int number) => Assert.Equal(number, ProtocolConverter.Instance.TypeConversion(7, (Protocol)number));
}
