/*
 * Calls the public methods of the data accessors by reflection with arguments drawn at random, and
 * fails when one breaks with an exception that is not a deliberate refusal. The sample world is
 * first packed into a temporary folder and loaded through DataManager. Learn then walks the
 * accessors' private fields and files the values it meets under their types in known, from which
 * Pick draws the arguments. Learning from all accessors comes before the first question, so an id
 * found in one can be asked of another.
 */
using System.Collections;
using System.Reflection;
using Zorv.Assets;
using Zorv.Core;
using Zorv.Data;
using Zorv.Engine;

namespace Zorv.ContentBuilder.Tests;

/// <summary>Asks the accessors everything that they can be asked, about what the sample world has and about what it hasn't.</summary>
[Collection("design tables")]
public sealed class AccessorTests : IDisposable
{
    private const int Rounds = 60;

    private readonly string folder = Directory.CreateTempSubdirectory("world").FullName;
    /// <summary>
    /// The fixed seed draws the same sequence of numbers in each run, which helps to repeat a
    /// failure.
    /// </summary>
    private readonly MersenneTwister random = new(1);
    /// <summary>
    /// Values by the exact type of the parameter they can fill. These seeds add edge cases that the
    /// tables may lack, and an implementation for an interface type, which Learn would not file
    /// since it goes by runtime type.
    /// </summary>
    private readonly Dictionary<Type, List<object>> known = new()
    {
        [typeof(long)] = [0L, -1L, 98765L],
        [typeof(int)] = [0, -1, 1, 7, 40],
        [typeof(bool)] = [false, true],
        [typeof(string)] = ["", "nothing"],
        [typeof(DateTime)] = [DateTime.MinValue, new DateTime(2024, 2, 29), new DateTime(2026, 12, 23), DateTime.MaxValue],
        [typeof(IRandomService)] = [new PseudoRandom(3)],
    };

    public AccessorTests() => Log.Written += Ignore;

    private static void Ignore(LogKind kind, string text, Exception? error)
    {
    }

    /// <summary>
    /// Log and DataManager keep static state that outlives this test, so the handler is taken off
    /// and the manager initialised anew before the folder behind its tables goes.
    /// </summary>
    public void Dispose()
    {
        Log.Written -= Ignore;
        DataManager.Initialize();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void Every_question_is_answered_or_refused_by_name()
    {
        DataFiles.Pack(new WorldTables(), folder);
        DataManager.Initialize();
        TableLoader.Instance.InitializeTableReader(new BundleLogicDataReader(new TableArchiveFolder(folder)));
        GameTables.LoadAll();
        DataManager.ClearFlatTableObject();

        // The type arguments of a loader's method name the accessor, and DataManager.Get is closed
        // over them to fetch the instance.
        var accessors = GameTables.Loaders.Select(load => typeof(DataManager)
            .GetMethod(nameof(DataManager.Get))!.MakeGenericMethod(load.Method.GetGenericArguments()).Invoke(null, null)!).ToList();
        foreach (var accessor in accessors)
            foreach (var index in accessor.GetType().GetFields(BindingFlags.NonPublic | BindingFlags.Instance))
                Learn(index.GetValue(accessor), 0);
        var (answered, faults) = (0, new SortedSet<string>());
        // Property getters are asked too, being public methods. Setters, generic methods and
        // virtual ones, among them implementations of interfaces, are passed over.
        foreach (var accessor in accessors)
            foreach (var question in accessor.GetType()
                .GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly)
                .Where(method => !method.IsGenericMethod && !method.IsVirtual && !method.Name.StartsWith("set_")))
                for (var round = 0; round < Rounds; round++)
                {
                    var arguments = question.GetParameters().Select(Pick).ToArray();
                    try
                    {
                        // Walking the result runs queries that would otherwise stay unevaluated. A
                        // null or a single value falls back to the empty string, which has nothing
                        // to walk.
                        foreach (var _ in question.Invoke(accessor, arguments) as IEnumerable ?? "")
                            ;
                        answered++;
                    }
                    catch (Exception error) when ((error as TargetInvocationException)?.InnerException is Exception refusal)
                    {
                        // The listed types count as refusals, derived ones such as
                        // ArgumentOutOfRangeException included. With a null among the arguments
                        // any exception is let through, since null may only mean that Pick had
                        // nothing to offer.
                        if (refusal is not (KeyNotFoundException or DataException or ArgumentException or NotSupportedException
                            or InvalidOperationException) && !arguments.Contains(null))
                            faults.Add($"{accessor.GetType().Name}.{question.Name}({string.Join(", ", arguments)}): {refusal.GetType().Name}");
                    }
                }
        // One example per method is shown: the text before the bracket is the key.
        Assert.True(faults.Count == 0, string.Join("\n", faults.DistinctBy(fault => fault.Split('(')[0])));
        // Guards against a run that passes because nearly everything was refused.
        Assert.True(answered > 30_000, $"only {answered} answers");
    }

    /// <summary>What stands in the indexes is what can be asked for.</summary>
    private void Learn(object? value, int depth)
    {
        // Depth ends the walk through nested collections. In a dictionary of lists, the lists are
        // at depth 1 and their rows at 2.
        if (value is null || depth > 3)
            return;
        // Dictionaries come first because they are enumerable too, and would otherwise yield pairs
        // instead of keys and values. Twenty of each are taken, and a type stops growing at 400
        // values, seeds included.
        if (value is IDictionary index)
            foreach (var part in index.Keys.Cast<object>().Take(20).Concat(index.Values.Cast<object>().Take(20)))
                Learn(part, depth + 1);
        else if (value is IEnumerable list and not string)
            foreach (var part in list.Cast<object>().Take(20))
                Learn(part, depth + 1);
        else if ((known.TryGetValue(value.GetType(), out var values) ? values : known[value.GetType()] = []).Count < 400)
            known[value.GetType()].Add(value);
    }

    /// <summary>Nothing can be bought a hundred million times, as a limit that is some row's id would say.</summary>
    private object? Pick(ParameterInfo parameter) => Pick(parameter.ParameterType) is var value && value is long limit
        && parameter.Name!.EndsWith("Limit", StringComparison.Ordinal) ? Math.Min(limit, 1000) : value;

    /// <summary>Null for what an accessor gives out, and for what the world has none of.</summary>
    private object? Pick(Type type) => known.TryGetValue(type, out var values) ? values[random.Next(values.Count)]
        : type.IsEnum ? Enum.GetValues(type) is var members ? members.GetValue(random.Next(members.Length)) : null
        : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0)
        : type.IsGenericType && type.GetGenericArguments() is [var element] && typeof(List<>).MakeGenericType(element) is var list
            && type.IsAssignableFrom(list) ? Activator.CreateInstance(list)
        : null;
}
