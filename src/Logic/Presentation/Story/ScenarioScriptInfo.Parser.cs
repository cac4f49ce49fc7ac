/*
 * Turns one row of a story table into a finished step. FillScriptInfoScript makes the step, cuts
 * the script into lines and hands them to Take, which sorts them into commands, answers and
 * character lines by their first field and the number of fields. The three branches fill the
 * step's properties and share a running count of texts, by which the Japanese lines are matched to
 * the script, so the order in which lines are read matters. A line that throws is reported and the
 * next one is read. The parsers for answers and character words are static and can be used without
 * a step.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Presentation;

/// <summary>
/// Reads a step from its row. A line of its script is a command with its fields ("#wait;500"), an answer ("[s1]Yes"), or a character's
/// place, face and words ("3;Ren;02;Hello"). The second language has the texts alone, a line each.
/// </summary>
public sealed partial class ScenarioScriptInfo
{
    /// <summary>
    /// Neither mark is the beginning of the other, so it makes no difference which is tested first.
    /// </summary>
    private const string Answer = "[s", AnswerWithoutText = "[ns";

    /// <summary>
    /// Keys are in lower case, and both lookups lower the word before they ask. A word that is
    /// missing gives the enum's default value, which TakeCommand counts on being Invalid.
    /// </summary>
    private static readonly Dictionary<string, ScenarioCharacterTarget> Targets = new()
    {
        ["1"] = ScenarioCharacterTarget.Front1,
        ["2"] = ScenarioCharacterTarget.Front2,
        ["3"] = ScenarioCharacterTarget.Front3,
        ["4"] = ScenarioCharacterTarget.Front4,
        ["5"] = ScenarioCharacterTarget.Front5,
        ["b1"] = ScenarioCharacterTarget.Back1,
        ["b2"] = ScenarioCharacterTarget.Back2,
        ["b3"] = ScenarioCharacterTarget.Back3,
        ["all_f"] = ScenarioCharacterTarget.All_Front,
        ["all_b"] = ScenarioCharacterTarget.All_Back,
        ["all"] = ScenarioCharacterTarget.All,
    };

    /// <summary>
    /// State of the reading, not of the step: the lines of the Japanese cell, the cell as a whole,
    /// and the number of texts taken so far. Each row gets a new object, so the count starts at 0.
    /// </summary>
    private string[] translated = [];
    private string japanese = "";
    private int textIndex;

    /// <summary>Null for a row that is no step.</summary>
    public static ScenarioScriptInfo? TranslateScript(IScenarioScriptExcel row, long index) =>
        FillScriptInfoScript(row.GroupId, row.SelectionGroup, row.BGMId, row.Sound, row.Transition, row.BGEffect, row.BGName,
            row.PopupFileName, index, row.ScriptKr, row.TextJp, row.VoiceJp);

    /// <summary>`tell` hears of lines that can't be read; without it they are logged. The step goes on without them.</summary>
    public static ScenarioScriptInfo? FillScriptInfoScript(long groupId, long selectionGroup, long BGMId, string sound, uint transition,
        uint BGEffect, uint BGName, string popupFileName, long index, string scriptKr, string textJp, string voiceJp,
        Action<string>? tell = null)
    {
        // Checked before anything is read, so such a row causes no warnings either.
        if (groupId == 0)
            return null;
        var step = new ScenarioScriptInfo
        {
            GroupId = groupId,
            Index = index,
            SelectionGroup = selectionGroup,
            BGMId = BGMId,
            Sound = sound,
            Transition = transition,
            BGEffect = BGEffect,
            BGName = BGName,
            PopupFileName = popupFileName,
            VoiceJp = voiceJp,
        };
        // Without Japanese both stay empty, and every text falls back to the one in the script.
        if (textJp != "")
        {
            // Empty lines are kept here, unlike in the script below, because a line's position is
            // what ties it to its text. In "A\n\nB" the third text is B; dropping the gap would
            // make it the second.
            step.translated = textJp.Split('\n');
            step.japanese = textJp;
        }
        foreach (var line in scriptKr.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            // Caught line by line, so that one bad line doesn't cost the whole step. The three
            // kinds stand for a missing field, a text that is no number and a number too large;
            // other exceptions pass through. What a line has set before it fails stays set.
            try
            {
                step.Take(line.Split(';'));
            }
            catch (Exception fault) when (fault is IndexOutOfRangeException or FormatException or OverflowException)
            {
                if (tell != null)
                    tell(line);
                else
                    Log.Warning($"Story {groupId}, step {index}: '{line}' can't be read.");
            }
        }
        // Done once at the end, on whichever text was the last to be set and in either language.
        // Screen texts replace the mark themselves, as they don't go through Script.
        step.Script = step.Script.Replace("#n", "\n");
        // Both serve the reading alone. Emptied, they don't keep the cell's texts alive as long as
        // the step.
        step.translated = [];
        step.japanese = "";
        return step;
    }

    /// <summary>
    /// The language is asked while the row is read, so a finished step keeps its texts until the
    /// row is read again. A translation with too few lines falls back to the script's own text for
    /// the rest.
    /// </summary>
    private static string GetScript(string text, string[] translated, int position) =>
        Player.Current.Language == Language.Jp && position < translated.Length ? translated[position] : text;

    /// <summary>Numbered titles and films take their Japanese from the whole cell, cut at its semicolons.</summary>
    private string FieldText(string text, int position) => japanese == "" ? text : GetScript(text, japanese.Split(';'), position);

    /// <summary>
    /// The count goes up in every language and also where the translation has run out. A command
    /// with a translated line must call this once, in the order of the script, or all later texts
    /// shift. With "#place;A", then "3;Ren;02;B" and the translation "X\nY", A becomes X and B
    /// becomes Y.
    /// </summary>
    private string NextText(string text) => GetScript(text, translated, textIndex++);

    private void Take(string[] fields)
    {
        // The first field decides for a command, then the number of fields. "[s1]Yes;" still
        // counts as an answer, since its second field is empty, but an answer with words after a
        // semicolon is taken for a character's line.
        if (fields[0].StartsWith('#'))
            TakeCommand(fields, fields[0][1..].ToLowerInvariant());
        else if (fields.Length == 1 || fields.Length == 2 && fields[1] == "")
            TakeAnswer(fields[0]);
        else
            TakeDialogue(fields);
    }

    /// <summary>
    /// A target has one entry for the whole step: "1;Ren;02;Hi" and "#1;shake" change the same one.
    /// The first line that names a target sets its place in the table's order.
    /// </summary>
    private ScenarioCharacterControlInfo EntryOf(ScenarioCharacterTarget target)
    {
        if (!ControlInfoTable.TryGetValue(target, out var entry))
            ControlInfoTable.Add(target, entry = new ScenarioCharacterControlInfo());
        return entry;
    }

    private void TakeDialogue(string[] fields)
    {
        // Take sends lines here with two fields or more, so the name is there. "3;Ren;02;Hello"
        // gives Front3 the name Ren and the face 02, and the step the text Hello.
        var entry = EntryOf(TranslateToTarget(fields[0]));
        // The step's speaker is replaced by each character line, even by one without words, so the
        // last line decides.
        HashCharacterName = entry.HashCharacterName = fields[1];
        // Two fields leave the face out and get "01". With fewer than four there is no text, and
        // no line of the translation is used up.
        entry.Face = fields.Length == 2 ? "01" : fields[2];
        if (fields.Length > 3)
            Script = NextText(fields[3]);
    }

    private void TakeCommand(string[] fields, string word)
    {
        // The word comes without its '#' and in lower case; the fields are as they were written.
        switch (word)
        {
            // The speaker is left as earlier lines set it, whereas the form with three fields
            // names one.
            case "na" when fields.Length == 2:
                Script = NextText(fields[1]);
                break;
            case "na" when fields.Length == 3:
                HashCharacterName = fields[1];
                Script = NextText(fields[2]);
                break;
            // Any other number of fields is passed over without a warning, and without taking a
            // line of the translation.
            case "na":
                break;
            case "title":
                TitleInfo = ReadTitle(ScenarioTitleType.Default, fields);
                break;
            case "nextepisode":
                TitleInfo = ReadTitle(ScenarioTitleType.Trailer, fields);
                break;
            case "place":
                PlaceText = NextText(fields[1]);
                IsPlace = true;
                break;
            case "st" or "stm" or "str":
                // Needs exactly five fields, as in "#st;[0,100];smooth;60;Hello". Otherwise
                // nothing is shown, nothing is reported and the count of texts stays.
                if (fields.Length == 5)
                    ScreenTextInfo = ReadScreenText(word, fields);
                break;
            case "clearst":
                ClearScreenTexts = true;
                break;
            case "wait":
                // Milliseconds become seconds: "1500" gives 1.5. A text that is no whole number
                // gives 0 without a warning, while a missing field throws and is reported.
                WaitTimeSecond = long.TryParse(fields[1], CultureInfo.InvariantCulture, out var milliseconds) ? milliseconds / 1000f : 0;
                break;
            case "next":
                WaitNextInput = true;
                break;
            case "fontsize":
                FontSize = int.Parse(fields[1], CultureInfo.InvariantCulture);
                break;
            case "bgshake":
                BgShake = true;
                break;
            case "hidemenu" or "showmenu":
                // The word is already lowered, so the two values can be compared as they stand,
                // however the script writes them.
                MenuButtonStateName = word;
                break;
            case "ending":
                ScenarioEnding = new(ScenarioEndingType.Finish, NextText(fields[1]));
                break;
            case "continued":
                ScenarioEnding = new(ScenarioEndingType.ToBeContinue, "");
                break;
            case "touch":
                // Position first, then size, both as x and y. The whole command is dropped if the
                // fields aren't five.
                if (fields.Length == 5)
                    TouchZoneInfo = new(new Vector3(Number(fields[1]), Number(fields[2]), 0),
                        new Vector2(Number(fields[3]), Number(fields[4])));
                break;
            case "fx":
                if (fields.Length == 4)
                    PosEffectInfo = new(fields[1], new Vector2(Number(fields[2]), Number(fields[3])));
                break;
            case "video" or "videons" or "videons2":
                // Positions 1 and 2 match the script's own fields, so the Japanese cell is
                // expected to have something before its first semicolon. Both flags compare the
                // command as written: "#videons" sets neither, and so does "#Video". The count of
                // texts doesn't move.
                VideoInfo = new(FieldText(fields[1], 1), fields.Length == 3 ? FieldText(fields[2], 2) : "", fields[0] == "#video",
                    fields[0] == "#videons2");
                break;
            case "zmc" or "zmlt" or "zmlb" or "zmrt" or "zmrb":
                BgZoomInfo = ReadZoom(fields);
                break;
            default:
                // What is no command may be a place on stage, as in "#1;shake" or "#all;hide". A
                // word that comes back as Invalid is passed over without a warning.
                if (TranslateToTarget(word) is not ScenarioCharacterTarget.Invalid and var target)
                    TakeCharacterCommand(EntryOf(target), fields);
                break;
        }
    }

    /// <summary>
    /// Read the same under every system language, with a point for decimals. "1,5" throws, which
    /// makes the caller's line an unreadable one.
    /// </summary>
    private static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    private ScenarioTitleInfo ReadTitle(ScenarioTitleType type, string[] fields)
    {
        // "#title;Start" has no number, so it takes its Japanese from the next line like other
        // texts.
        if (fields.Length == 2)
            return new(type, "", NextText(fields[1]));
        // The numbered form reads the cell by semicolons and not by NextText, but it still uses up
        // a line. Without this step the next text would get the title's line. "#title;1;Start"
        // with the cell "A;B" gives A and B.
        textIndex++;
        return new(type, FieldText(fields[1], 0), FieldText(fields[2], 1));
    }

    /// <summary>Commands are known in any case, but their variants as they are written.</summary>
    private static ScenarioBgGZoomInfo ReadZoom(string[] fields)
    {
        // "#zmc;move;100,50;1.5;800" slides to (100, 50) at a zoom of 1.5 within 0.8 seconds.
        var place = fields[2].Split(',');
        // Just "move" in lower case slides. Anything else is instant, and then the fifth field
        // isn't read and may be missing.
        var isMoving = fields[1] == "move";
        // The anchor, too, depends on the command as written: "#ZMLT" ends up in the center. A
        // zoom below 1 is raised to 1, so "0.5" has the effect of "1".
        return new(
            fields[0] switch
            {
                "#zmlt" => ScenarioZoomAnchors.LeftTop,
                "#zmlb" => ScenarioZoomAnchors.LeftBottom,
                "#zmrt" => ScenarioZoomAnchors.RightTop,
                "#zmrb" => ScenarioZoomAnchors.RightBottom,
                _ => ScenarioZoomAnchors.Center
            },
                isMoving ? ScenarioZoomType.Slide : ScenarioZoomType.Instant, isMoving ? Number(fields[4]) / 1000 : 0,
            new Vector2(Number(place[0]), Number(place[1])),
            Math.Max(1, Number(fields[3])));
    }

    private ScenarioScreenTextInfo ReadScreenText(string word, string[] fields)
    {
        // "[0,100]" gives "0" and "100". Split returns at least one part, so the last one can be
        // asked for below even without a comma.
        var place = fields[1].Trim('[', ']').Split(',');
        // The single & runs both parses whatever the first gives, which the compiler needs to see
        // x and y as assigned. A place that isn't two whole numbers doesn't fail the line but
        // becomes zero.
        var isPlaced = place.Length == 2 & int.TryParse(place[0], CultureInfo.InvariantCulture, out var x) & int.TryParse(place[^1],
            CultureInfo.InvariantCulture, out var y);
        // Unknown types become Normal, but an unreadable font size throws, and that happens before
        // the text is taken from the translation.
        var text = new ScenarioScreenTextInfo
        {
            Alignment = word switch
            {
                "stm" => ScenarioScreenTextInfo.LabelAlign.Center,
                "str" => ScenarioScreenTextInfo.LabelAlign.Right,
                _ => ScenarioScreenTextInfo.LabelAlign.Left
            },
            Position = isPlaced ? new Vector2(x, y) : Vector2.Zero,
            Type = fields[2].ToLowerInvariant() switch
            {
                "smooth" => ScenarioScreenTextInfo.TextType.FadeIn,
                "serial" => ScenarioScreenTextInfo.TextType.TypeWriter,
                _ => ScenarioScreenTextInfo.TextType.Normal
            },
            FontSize = int.Parse(fields[3], CultureInfo.InvariantCulture),
        };
        // Line breaks go in before the log's part is cut out, so the shown text and the log both
        // have them.
        return WithLog(text, NextText(fields[4]).Replace("#n", "\n"));
    }

    /// <summary>"[log Ren]...[/log]" marks what the log keeps; without a name the narrator says it.</summary>
    private static ScenarioScreenTextInfo WithLog(ScenarioScreenTextInfo text, string all)
    {
        const string start = "[log", end = "[/log]";
        var (from, to) = (all.IndexOf(start, StringComparison.Ordinal), all.IndexOf(end, StringComparison.Ordinal));
        // The end of the opening mark, looked for from its start so that an earlier ']' in the
        // text doesn't count.
        var cut = from < 0 ? -1 : all.IndexOf(']', from);
        // Covers a missing opening mark, one that isn't closed, and an end mark that is missing or
        // comes too early. The text is then shown whole, marks included, and nothing is logged.
        if (cut < 0 || to < cut)
            return text with { Text = all };
        // "Hi [log Ren]there[/log]!" has from 3, cut 11 and to 17. It shows "Hi there!", logs
        // "there" and names Ren. A second pair of marks would stay in the text.
        var said = all[(cut + 1)..to];
        return text with
        {
            Text = all[..from] + said + all[(to + end.Length)..],
            HasLog = true,
            LogText = said,
            HashCharacterName = all[(from + start.Length)..cut].Trim()
        };
    }

    private static void TakeCharacterCommand(ScenarioCharacterControlInfo entry, string[] fields)
    {
        var word = fields[1];
        // The lists have no word in common, so their order doesn't matter now; a new word that is
        // in two of them would go to the first. One line carries one word, and further lines for
        // the same target add to its entry.
        if (TryGetCharacterBehaviors(word, out var movement))
            entry.Movement = movement;
        else if (TryGetCharacterAction(word, out var action))
            entry.Action = action;
        else if (TryGetCharacterShape(word, out var shape))
            entry.AppendShape(shape);
        else
            switch (word.ToLowerInvariant())
            {
                // These three need a third field; without it the line throws and is reported. An
                // unknown word changes nothing and isn't reported.
                case "preset": entry.SituationHashKey = XXHashService.CalculateHash(fields[2]); break;
                case "fx": entry.EffectHashKey = XXHashService.CalculateHash(fields[2]); break;
                case "em": entry.EmotionHashKey = XXHashService.CalculateHash(fields[2]); break;
                case "hide": entry.Hide = true; break;
            }
    }

    // Answers.

    private void TakeAnswer(string text)
    {
        // Tested on the script's own text before NextText is called, so that a line that is no
        // answer uses up no translation.
        if (!IsSelectionScript(text))
            return;
        IsSelection = true;
        // The translated line is parsed, not the script's, so it must carry its own mark, such as
        // "[s1]", and its number is the one that counts. If it can't be read, the step remains a
        // selection but lacks this answer.
        if (ParseStringToSelection(NextText(text)) is not { } answer)
            return;
        // Starts as true, and one "[ns" answer turns it off for the whole step, wherever it stands
        // among the others.
        ShowScriptOnSelection &= answer.IsTextShown;
        Selections.Add((answer.Group, answer.Label));
    }

    /// <summary>
    /// The marks must be in lower case. The ']' is required here so that the parser can cut at it
    /// without a check.
    /// </summary>
    public static bool IsSelectionScript(string text) =>
        (text.StartsWith(Answer, StringComparison.Ordinal) || text.StartsWith(AnswerWithoutText, StringComparison.Ordinal))
        && text.Contains(']');

    /// <summary>Null for a text that is none, or whose number can't be read.</summary>
    public static (bool IsTextShown, long Group, string Label)? ParseStringToSelection(string text)
    {
        if (!IsSelectionScript(text))
            return null;
        var isTextShown = text.StartsWith(Answer, StringComparison.Ordinal);
        var end = text.IndexOf(']');
        // The marks hold no ']', so the end can't lie before the number's start. "[s1]Yes" gives
        // (true, 1, "Yes"), "[ns2]No" gives (false, 2, "No"), "[s]Go" gives group 0, and "[sx]Go"
        // gives null.
        var number = text.AsSpan((isTextShown ? Answer : AnswerWithoutText).Length..end);
        return number.IsEmpty ? (isTextShown, 0, text[(end + 1)..])
            : long.TryParse(number, CultureInfo.InvariantCulture, out var group) ? (isTextShown, group, text[(end + 1)..])
            : null;
    }

    // Words.

    public static ScenarioCharacterTarget TranslateToTarget(string text) => Targets.GetValueOrDefault(text.ToLowerInvariant());

    public static bool TryGetCharacterBehaviors(string word,
        out (ScenarioCharacterBehaviors Behavior, ScenarioCharacterTarget MoveTarget) pair)
    {
        word = word.ToLowerInvariant();
        var behavior = word switch
        {
            "a" => ScenarioCharacterBehaviors.Appear,
            "d" => ScenarioCharacterBehaviors.Disappear,
            "al" => ScenarioCharacterBehaviors.AppearToLeft,
            "ar" => ScenarioCharacterBehaviors.ApperToRight,
            "dl" => ScenarioCharacterBehaviors.DisappearToLeft,
            "dr" => ScenarioCharacterBehaviors.DisappearToRight,
            _ => ScenarioCharacterBehaviors.None,
        };
        // Words without a destination leave the target Invalid.
        pair = (behavior, ScenarioCharacterTarget.Invalid);
        // "m3" moves to Front3 and "mb2" to Back2. The limit on length keeps out the groups:
        // "mall" has four letters.
        if (behavior == ScenarioCharacterBehaviors.None && word.Length is 2 or 3 && word[0] == 'm'
            && Targets.TryGetValue(word[1..], out var target))
            pair = (ScenarioCharacterBehaviors.MoveToTarget, target);
        return pair.Behavior != ScenarioCharacterBehaviors.None;
    }

    public static bool TryGetCharacterAction(string word, out ScenarioCharacterAction action)
    {
        // Nullable because Idle is a word of its own. The out value is Idle for "idle" and for an
        // unknown word alike, and the result alone tells them apart.
        ScenarioCharacterAction? found = word.ToLowerInvariant() switch
        {
            "idle" => ScenarioCharacterAction.Idle,
            "shake" => ScenarioCharacterAction.Shake,
            "greeting" => ScenarioCharacterAction.Greeting,
            "falldownl" => ScenarioCharacterAction.FalldownLeft,
            "falldownr" => ScenarioCharacterAction.FalldownRight,
            "stiff" => ScenarioCharacterAction.Stiff,
            "hophop" => ScenarioCharacterAction.Hophop,
            "jump" => ScenarioCharacterAction.Jump,
            _ => null,
        };
        action = found ?? ScenarioCharacterAction.Idle;
        return found != null;
    }

    public static bool TryGetCharacterShape(string word, out ScenarioCharacterShapes shape)
    {
        // None stands for an unknown word, as no word leads to it.
        shape = word.ToLowerInvariant() switch
        {
            "sig" => ScenarioCharacterShapes.Signal,
            "black" => ScenarioCharacterShapes.BlackSilhouette,
            "closeup" => ScenarioCharacterShapes.Closeup,
            "h" => ScenarioCharacterShapes.Highlight,
            _ => ScenarioCharacterShapes.None,
        };
        return shape != ScenarioCharacterShapes.None;
    }
}
