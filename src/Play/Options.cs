using System.Globalization;
using Zorv.Battles;

namespace Zorv.Play;

/// <summary>What stands behind `./play`.</summary>
internal sealed record Options
{
    /// <summary>One with its own wishes, or those that stood before it. Where there were none, the last ones count.</summary>
    public sealed record Shot(string Name, string File, string? Who, IReadOnlyList<float>? After);

    public bool WantsHelp { get; private init; }
    public bool ListsShots { get; private init; }
    public bool IsHeadless { get; private init; }
    public IReadOnlyList<Shot> Shots { get; private init; } = [];

    /// <summary>The one to show, in pictures that can show one alone.</summary>
    public string? Who { get; private init; }
    public int Width { get; private init; } = 1280;
    public int Height { get; private init; } = 720;

    /// <summary>Seconds that a scene runs before each of its pictures is taken.</summary>
    public IReadOnlyList<float>? After { get; private init; }

    /// <summary>Another server than the one in this process.</summary>
    public string? Server { get; private init; }
    public string? Language { get; private init; }

    /// <summary>The time at which the built-in server begins; its events, shops and tickets follow.</summary>
    public DateTime? Day { get; private init; }

    /// <summary>Where the account lies that is played; one begins there when there is none.</summary>
    public string? Account { get; private init; }

    /// <summary>Where the pictures of the way from the start into an account go.</summary>
    public string? Road { get; private init; }

    /// <summary>Tells how often the students' faces are seen in battles.</summary>
    public bool CountsFaces { get; private init; }

    /// <summary>Tells how long the window and the title took, and ends.</summary>
    public bool IsTimed { get; private init; }

    /// <summary>The terminal also tells what goes as it should.</summary>
    public bool IsTalkative { get; private init; }

    /// <summary>The stage to fight on, without a window.</summary>
    public string? Battle { get; private init; }

    /// <summary>Shows each fighter's damage in the battle that is watched.</summary>
    public bool HasMeter { get; private init; }

    /// <summary>The kind of enemy that the cards are kept for, in a battle without a window.</summary>
    public string? Aim { get; private init; }
    public int Seed { get; private init; } = 1;
    public string[]? Team { get; private init; }
    public int Level { get; private init; }
    public BattleTypes Kind { get; private init; }

    /// <summary>Null when something in it makes no sense, which is said.</summary>
    public static Options? Read(string[] args)
    {
        var options = new Options();
        for (var i = 0; i < args.Length; i++)
        {
            switch (args[i])
            {
                case "--help" or "-h":
                    options = options with { WantsHelp = true };
                    break;
                case "--shots":
                    options = options with { ListsShots = true };
                    break;
                case "--headless":
                    options = options with { IsHeadless = true };
                    break;
                case "--shot" when args.AsSpan(i + 1) is [var shot, "--who", var who, var file, ..] && FindStudent(who) is string student:
                    options = options with { Shots = [.. options.Shots, new(shot, file, student, options.After)] };
                    i += 4;
                    break;
                case "--shot" when i + 2 < args.Length && args[i + 2] != "--who":
                    options = options with { Shots = [.. options.Shots, new(args[++i], args[++i], options.Who, options.After)] };
                    break;
                case "--who" when i + 1 < args.Length && FindStudent(args[++i]) is string alone:
                    options = options with { Who = alone };
                    break;
                case "--size" when i + 1 < args.Length && args[++i].Split('x') is [var wide, var high] && int.TryParse(wide, out var width)
                    && int.TryParse(high, out var height) && width is >= 16 and <= 7680 && height is >= 16 and <= 7680:
                    options = options with { Width = width, Height = height };
                    break;
                case "--after" when i + 1 < args.Length && Moments(args[++i]) is float[] moments:
                    options = options with { After = moments };
                    break;
                case "--server" when i + 1 < args.Length && Uri.TryCreate(args[++i], UriKind.Absolute, out var server)
                    && server.Scheme is "http" or "https":
                    options = options with { Server = server.AbsoluteUri };
                    break;
                case "--language" when i + 1 < args.Length && args[++i] is "Kr" or "Jp":
                    options = options with { Language = args[i] };
                    break;
                case "--day" when i + 1 < args.Length
                    && DateTime.TryParse(args[++i], CultureInfo.InvariantCulture, DateTimeStyles.None, out var day):
                    options = options with { Day = day };
                    break;
                case "--account" when i + 1 < args.Length:
                    options = options with { Account = Path.GetFullPath(args[++i]) };
                    break;
                case "--road" when i + 1 < args.Length:
                    options = options with { Road = args[++i] };
                    break;
                case "--faces":
                    options = options with { CountsFaces = true };
                    break;
                case "--timed":
                    options = options with { IsTimed = true };
                    break;
                case "--log":
                    options = options with { IsTalkative = true };
                    break;
                case "--battle" when i + 1 < args.Length:
                    options = options with { Battle = args[++i] };
                    break;
                case "--meter":
                    options = options with { HasMeter = true };
                    break;
                case "--aim" when i + 1 < args.Length:
                    options = options with { Aim = args[++i] };
                    break;
                case "--seed" when i + 1 < args.Length
                    && int.TryParse(args[++i], NumberStyles.Integer, CultureInfo.InvariantCulture, out var seed):
                    options = options with { Seed = seed };
                    break;
                case "--team" when i + 1 < args.Length:
                    options = options with { Team = args[++i].Split(',', StringSplitOptions.TrimEntries) };
                    break;
                case "--level" when i + 1 < args.Length
                    && int.TryParse(args[++i], NumberStyles.None, CultureInfo.InvariantCulture, out var level) && level is > 0 and <= 100:
                    options = options with { Level = level };
                    break;
                case "--kind" when i + 1 < args.Length && Enum.TryParse<BattleTypes>(args[++i], true, out var kind) && Enum.IsDefined(kind):
                    options = options with { Kind = kind };
                    break;
                default:
                    Console.Error.WriteLine($"'{args[i]}' makes no sense there.\n");
                    return null;
            }
        }
        return options.IsHeadless && options.Shots.Count == 0 && options is { Battle: null, Road: null, IsTimed: false, CountsFaces: false } ? null
            : options;
    }

    private static string? FindStudent(string name)
    {
        var students = ContentBuilder.Character.All.Value.Where(static who => !who.IsEnemy).Select(static who => who.Id)
            .Concat(ContentBuilder.Boss.All.Value.Select(static boss => boss.Name)).ToList();
        var found = students.Find(student => student.Equals(name, StringComparison.OrdinalIgnoreCase));
        if (found == null)
            Console.Error.WriteLine($"There is no student '{name}'. There are: {string.Join(", ", students)}");
        return found;
    }

    /// <summary>Seconds, in the order in which they come; null when one of them isn't a number.</summary>
    private static float[]? Moments(string text)
    {
        var moments = Array.ConvertAll(text.Split(','),
            static word => float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var after) ? after : -1);
        Array.Sort(moments);
        return moments[0] >= 0 ? moments : null;
    }
}
