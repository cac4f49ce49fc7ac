/*
 * Sends packet and account record classes through JSON and back, and reports what is lost or
 * changed. Reflection finds the classes, Filled gives their members values, and AssertComesBack
 * writes, reads and writes again, comparing the two texts. Faults are gathered over all classes
 * before the test fails, so one run shows the whole damage.
 */
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Zorv.Game.Tests.Accounts;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Network;

[Collection("Static game data")]
public class PacketTests
{
    private static readonly Type[] Packets = [.. typeof(BasePacket).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(BasePacket)))];

    /// <summary>
    /// The namespace must match exactly, so classes in namespaces below it are left out, as are
    /// nested ones.
    /// </summary>
    private static readonly Type[] Records = [.. typeof(AccountDB).Assembly.GetTypes().Where(type =>
        type is { IsAbstract: false, IsClass: true, IsNested: false, Namespace: "Zorv.Accounts" }
        && type.Name.EndsWith("DB", StringComparison.Ordinal))];

    [Fact]
    public void Every_packet_comes_back_whole()
    {
        using var tables = new TablesInMemory();
        tables.LoadConstants(new { CharacterEquipmentGearSlot = 3 });
        AssertComesBack(Packets);
    }

    [Fact]
    public void Every_record_comes_back_whole() => AssertComesBack(Records);

    /// <summary>
    /// An attribute without a name of its own falls back to the member's name.
    /// </summary>
    private static string NameOf(MemberInfo member) => member.GetCustomAttribute<JsonPropertyAttribute>()?.PropertyName ?? member.Name;

    private static void AssertComesBack(Type[] types)
    {
        var faults = new List<string>();
        foreach (var type in types)
            try
            {
                var sent = JsonService.SerializePlainObject(Filled.Of(type));
                var keys = JObject.Parse(sent);
                // This must be checked apart: a member that is not written is missing from both
                // texts, and they would still be equal.
                faults.AddRange(Filled.Members(type).Where(member => !keys.ContainsKey(NameOf(member)))
                    .Select(member => $"{type.Name}.{member.Name} is not written"));
                var read = JsonService.SerializePlainObject(JsonService.DeserializePlainObject(type, sent));
                if (read != sent)
                {
                    // Starts the excerpt 40 characters before the first difference: if that is at
                    // 100, the message shows 60 to 149. Max keeps an early difference from giving
                    // a negative start.
                    var at = Math.Max(0, sent.Zip(read).TakeWhile(pair => pair.First == pair.Second).Count() - 40);
                    faults.Add($"{type.Name} changed on its way: ...{sent[at..Math.Min(at + 90, sent.Length)]} to ...{read[at..Math.Min(at + 90, read.Length)]}");
                }
            }
            catch (Exception error)
            {
                faults.Add($"{type.Name}: {error.GetType().Name} {error.Message}");
            }
        // Without the check on the length, a filter that finds no class would pass unnoticed.
        Assert.True(types.Length > 0 && faults.Count == 0,
            $"{faults.Count} faults in {types.Length} classes:\n{string.Join('\n', faults)}");
    }
}
