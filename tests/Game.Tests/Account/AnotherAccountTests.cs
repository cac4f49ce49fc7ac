/*
 * Fills the fields of the account and its parts by reflection, changes the player and lists
 * whatever is still there. FieldsOf yields a Trace for each instance field, Trace.Leave puts a
 * recognisable value in and remembers it, and Trace.IsThere later tells whether it survived. The
 * account is a singleton, so the constructor and Dispose switch it to other players to keep tests
 * apart. A change of player is Initialize followed by Enter with a new number.
 */
using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;
using FieldInfo = System.Reflection.FieldInfo;

namespace Zorv.Game.Tests.Accounts;

/// <summary>Two players share a device: the second must find nothing of the first.</summary>
[Collection(World.Collection)]
public sealed class AnotherAccountTests : IDisposable
{
    /// <summary>
    /// DeclaredOnly, because FieldsOf climbs the base types itself. That way private fields of base
    /// classes are found and no field comes twice.
    /// </summary>
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>The device's taste, and the teams that the tables prescribe.</summary>
    private static readonly string[] Stay = ["IsSortAscendingOrder", "SortingPriority", "IsSortByDateDesc", "FixedEchelonSetting."];

    private readonly World world = new();
    private readonly TablesInMemory tables = new();

    public AnotherAccountTests()
    {
        tables.LoadConstants(new { });
        Account.Initialize();
        // The first player may be there already, with what another test has given her.
        Account.Enter(-1);
        Account.Enter(1);
    }

    private static ZorvAccount Account => ZorvAccount.Instance;

    public void Dispose()
    {
        Account.Initialize();
        Account.Enter(0);
        tables.Dispose();
        world.Dispose();
    }

    /// <summary>A part that is new to the account is looked at like all others.</summary>
    [Fact]
    public void Every_part_forgets_all_that_it_knows()
    {
        // Goes one level deep: the fields of a part are filled, but not those of objects inside
        // it.
        var ofParts = FieldsOf(Account, "").Where(IsPart).SelectMany(static part => FieldsOf(part.Value!, $"{part.Name}."));
        // Leave changes the account while the query runs, so the result is stored in a list at
        // once. A second run of the query would make new traces that know nothing of the first.
        // Names that may stay are sorted out before they are filled.
        List<Trace> traces = [.. FieldsOf(Account, "").Concat(ofParts)
            .Where(static trace => !Stay.Any(trace.Name.Contains) && trace.Leave())];
        // Guards against passing with nothing tested, should the reflection stop finding fields.
        Assert.True(traces.Count > 200, $"Only {traces.Count} fields could be filled.");

        Account.Initialize();
        Account.Enter(2);
        // Joining the names makes a failure list each field that was forgotten.
        Assert.Equal("", string.Join(' ', traces.Where(static trace => trace.IsThere).Select(static trace => trace.Name)));
    }

    /// <summary>The ticket and the check of the account come before its name.</summary>
    [Fact]
    public void What_this_login_has_brought_stays()
    {
        // These values arrive between Initialize and Enter, so Enter must not drop them, although
        // it changes the player. Clearing them has to happen in Initialize.
        Account.Initialize();
        Account.AccountInfo.SessionKey = new SessionKey();
        Account.AccountBillingInfo.Birth = "20000102";
        Account.Enter(2);
        Assert.Equal((true, "20000102"), (Account.AccountInfo.SessionKey != null, Account.AccountBillingInfo.Birth));
    }

    /// <summary>
    /// A part is a readonly object of the game's own assembly. Being readonly, it is never
    /// replaced, so it has to empty itself.
    /// </summary>
    private static bool IsPart(Trace trace) =>
        trace.Place.IsInitOnly && trace.Value != null && trace.Place.FieldType.Assembly == typeof(ZorvAccount).Assembly;

    private static IEnumerable<Trace> FieldsOf(object holder, string prefix)
    {
        for (var type = holder.GetType(); type != null; type = type.BaseType)
            foreach (var field in type.GetFields(Own))
                yield return new(prefix + field.Name.Replace("k__BackingField", "").Trim('<', '>'), holder, field);
    }

    /// <summary>Something that the first player leaves in a field.</summary>
    private sealed class Trace(string name, object holder, FieldInfo place)
    {
        private object? left;
        private int countBefore;

        public string Name => name;

        public FieldInfo Place => place;

        public object? Value => place.GetValue(holder);

        /// <summary>
        /// Sets don't implement the old ICollection, so they are counted by walking through them.
        /// Null counts as zero.
        /// </summary>
        private int Count => (Value as ICollection)?.Count ?? (Value as IEnumerable)?.Cast<object>().Count() ?? 0;

        private bool IsCollection => place.FieldType.IsGenericType && place.FieldType.GetMethod("Add") != null;

        /// <summary>
        /// Collections are judged by their count, so one that was null before may be null or empty
        /// afterwards.
        /// </summary>
        public bool IsThere => IsCollection ? Count != countBefore : Equals(Value, left);

        /// <summary>False where nothing can be left.</summary>
        public bool Leave()
        {
            countBefore = Count;
            if (IsCollection)
            {
                if (Value == null)
                    place.SetValue(holder, Activator.CreateInstance(place.FieldType));
                var add = place.FieldType.GetMethod("Add")!;
                // Builds one argument per parameter: a dictionary from long to string gets the key
                // 77 and the value "left".
                add.Invoke(Value, [.. add.GetParameters().Select(static part => Some(part.ParameterType, null))]);
                return true;
            }
            // A readonly field that is no collection is not overwritten. A value equal to the
            // present one is no use either, since its survival couldn't be told.
            left = place.IsInitOnly ? null : Some(place.FieldType, Value);
            if (left == null || left.Equals(Value))
                return false;
            place.SetValue(holder, left);
            return true;
        }

        /// <summary>
        /// Makes a value that can be told from the present one, or null where none can be made. The
        /// number 77 fits even into a signed byte.
        /// </summary>
        private static object? Some(Type type, object? now)
        {
            type = Nullable.GetUnderlyingType(type) ?? type;
            if (type == typeof(string))
                return "left";
            if (type == typeof(bool))
                return now is not true;
            if (type == typeof(DateTime))
                return new DateTime(2001, 2, 3);
            if (type.IsEnum)
                return Enum.ToObject(type, 77);
            if (type.IsPrimitive)
                return Convert.ChangeType(77, type);
            if (type.IsArray)
                return Array.CreateInstance(type.GetElementType()!, 1);
            // An abstract class or interface is stood for by the first concrete type of its
            // assembly.
            var kind = type.IsAbstract
                ? type.Assembly.GetTypes().FirstOrDefault(other => other.IsAssignableTo(type) && !other.IsAbstract) : type;
            if (kind == null || kind.IsAssignableTo(typeof(Delegate)))
                return null;
            // No constructor runs, so types that need arguments work too. A class is compared by
            // reference and may stay empty, but a struct is compared by value and would equal its
            // default, so its fields are filled in turn.
            var some = RuntimeHelpers.GetUninitializedObject(kind);
            if (type.IsValueType)
                foreach (var part in type.GetFields(Own))
                    part.SetValue(some, Some(part.FieldType, null));
            return some;
        }
    }
}
