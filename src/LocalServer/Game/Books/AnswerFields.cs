/*
 * Completes an answer packet by reflection after its rule has run. `Fill` walks the fillable
 * properties of the packet's type, found once by `FieldsOf` and kept in `Known`, and `Find` draws
 * each value from the call's ledger, so the ledger must already hold the call's changes.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Zorv.LocalServer;

/// <summary>
/// Fills what a rule left open in its answer: results, purse, consumption and mail, and each record whose type occurs once among its
/// fields.
/// </summary>
internal static class AnswerFields
{
    private sealed record Field(PropertyInfo Property, Type Content, bool IsList);

    private static readonly ConcurrentDictionary<Type, Field[]> Known = [];

    public static void Fill(ResponsePacket answer, ServerCall call)
    {
        // Only null is filled: an empty list set by a rule counts as an answer and stays.
        foreach (var field in Known.GetOrAdd(answer.GetType(), FieldsOf))
            if (field.Property.GetValue(answer) == null && Find(field, call) is object content)
                field.Property.SetValue(answer, content);
    }

    private static object? Find(Field field, ServerCall call)
    {
        var ledger = call.Ledger;
        if (field.Content == typeof(ParcelResultDB))
            return ledger.Result;
        if (field.Content == typeof(ConsumeResultDB))
            return ledger.Consumed;
        if (field.Content == typeof(MailDB))
            return ledger.Overflow;
        if (field.Content == typeof(AccountCurrencyDB))
            return ledger.Result?.AccountCurrencyDB;
        var records = ledger.Changed.Where(field.Content.IsInstanceOfType).ToArray();
        // Without a changed record the property stays null rather than becoming an empty list.
        if (records.Length == 0)
            return null;
        // A single field gets the record that stands last in the ledger's changes.
        if (!field.IsList)
            return records[^1];
        var list = (System.Collections.IList)Activator.CreateInstance(field.Property.PropertyType)!;
        foreach (var record in records)
            list.Add(record);
        return list;
    }

    /// <summary>
    /// Lists count by their element type: a `CharacterDB` beside a `List&lt;CharacterDB&gt;` makes
    /// two of one content, so neither is filled and the rule must set both.
    /// </summary>
    private static Field[] FieldsOf(Type answer) =>
    [
        .. answer.GetProperties()
        .Where(static property => property.CanWrite && property.DeclaringType != typeof(ResponsePacket)
            && property.DeclaringType != typeof(BasePacket)
                && property.PropertyType.IsClass && property.PropertyType != typeof(string))
            .Select(static property => property.PropertyType is { IsGenericType: true } type
                && type.GetGenericTypeDefinition() == typeof(List<>)
                ? new Field(property, type.GetGenericArguments()[0], true) : new Field(property, property.PropertyType, false))
            .GroupBy(static field => field.Content).Where(static group => group.Count() == 1).SelectMany(static group => group),
    ];
}
