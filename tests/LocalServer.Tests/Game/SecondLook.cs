using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Zorv.LocalServer.Tests;

/// <summary>
/// All that a client knows of its account, one line a value. Two clients of one account should read the same, however they came to know it.
/// </summary>
internal static class SecondLook
{
    /// <summary>
    /// What a login has anew, what only remembers how the player looks at things, and what is asked for or worked out when it is shown.
    /// </summary>
    private static readonly string[] MayDiffer =
    [
        "SessionKey", "LastConnectTime", "ConnectTime", "SyncTime", "IsNew", "Cache", "Filter", "Sort", "MailId", "PivotTime",
        "LatestClearStageId", "LatestClearModeId", "reservedCharacter", "SubStageSaveData", "myIdCard",
        "availableCharacterStates",
    ];

    public static Dictionary<string, string> Read(ZorvAccount account)
    {
        var lines = new Dictionary<string, string>();
        Walk(account, "", lines, []);
        Walk(GachaService.ShopFreeRecruitHistoryDBs, "FreeRecruits", lines, []);
        return lines;
    }

    /// <summary>Where the two differ, each with both its values.</summary>
    public static List<string> Compare(Dictionary<string, string> played, Dictionary<string, string> fresh) =>
    [
        .. played.Keys.Union(fresh.Keys).Where(path => played.GetValueOrDefault(path) != fresh.GetValueOrDefault(path))
        .Order(StringComparer.Ordinal)
            .Select(path => $"{path}: {played.GetValueOrDefault(path, "nothing")}, but after a new login {fresh.GetValueOrDefault(path, "nothing")}"),
    ];

    private static void Walk(object? value, string path, Dictionary<string, string> lines, HashSet<object> above)
    {
        switch (value)
        {
            case null or Delegate or Type or SceneObject or Component:
                return;
            case string or Enum or bool or char or decimal:
                lines[path] = $"{value}";
                return;
            case DateTime time:
                lines[path] = time.ToString("O", CultureInfo.InvariantCulture);
                return;
            case IFormattable number when value.GetType().IsPrimitive:
                lines[path] = number.ToString(null, CultureInfo.InvariantCulture);
                return;
        }
        var type = value.GetType();
        // Rows are the same for everybody.
        if (type.Namespace is not string room || room.StartsWith("Zorv.Tables", StringComparison.Ordinal)
            || room.StartsWith("Zorv.Data", StringComparison.Ordinal) || (!type.IsValueType && !above.Add(value)))
            return;
        switch (value)
        {
            case IDictionary table:
                foreach (DictionaryEntry entry in table)
                    Walk(entry.Value, $"{path}[{entry.Key}]", lines, above);
                break;
            case IEnumerable list when room.StartsWith("System", StringComparison.Ordinal):
                var i = 0;
                foreach (var entry in list)
                    Walk(entry, $"{path}[{NameOf(entry) ?? $"{i}"}]", lines, above);
                break;
            default:
                foreach (var field in FieldsOf(type))
                    if (!MayDiffer.Any(field.Name.Contains))
                        Walk(field.GetValue(value), $"{path}{(path == "" ? "" : ".")}{Plain(field.Name)}", lines, above);
                break;
        }
        if (!type.IsValueType)
            above.Remove(value);
    }

    /// <summary>Lists are the same in any order, as long as their records are.</summary>
    private static string? NameOf(object? entry)
    {
        var names = new[] { "ServerId", "SlotSequence", "MissionUniqueId", "StageUniqueId", "UniqueId", "AccountId", "EchelonNumber",
            "AttendanceBookUniqueId" };
        return entry == null || entry.GetType().IsPrimitive ? $"{entry}"
            : names.Select(name => entry.GetType().GetProperty(name)?.GetValue(entry) ?? entry.GetType().GetField(name)?.GetValue(entry))
            .FirstOrDefault(static name => name is long and not 0)?.ToString();
    }

    private static IEnumerable<System.Reflection.FieldInfo> FieldsOf(Type? type)
    {
        for (; type != null && type != typeof(object); type = type.BaseType)
            foreach (var field in type.GetFields(
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                yield return field;
    }

    private static string Plain(string name) => name.StartsWith('<') ? name[1..name.IndexOf('>')] : name;
}
