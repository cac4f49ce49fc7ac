/*
 * Speaks comment lines during a battle, explains the aimed skill and names supporters' skills.
 * Show by group or condition ends in Request, which either collects a group for the queue or lets
 * it compete for the urgent place; Update then starts the urgent group, or the next waiting one
 * once GeneralOperator is inactive. GeneralOperator speaks a group in a coroutine and switches
 * itself off at the end, and that is the sign Update looks for. SkillOperator is shown directly,
 * past the queue. SupporterPublicSkillDialogPlayer works apart from these and goes round a fixed
 * set of PublicSkillDialog objects.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Comments on battles from outside, and explains the skill that is being aimed.</summary>
public sealed class UIOperator : UIBase
{
    [Bind] public GeneralOperator generalOperator = null!;
    [Bind] public SkillOperator skillOperator = null!;

    /// <summary>Asked for since the last picture.</summary>
    private readonly List<List<OperatorExcel>> asked = [];

    /// <summary>
    /// Groups in the order in which they will be spoken. None is empty, because Request drops empty
    /// ones; the code that reads the first line relies on it.
    /// </summary>
    private readonly Queue<List<OperatorExcel>> waiting = [];

    /// <summary>Lines that interrupt; they begin with the next picture.</summary>
    private List<OperatorExcel>? urgent;

    public override bool HasBGM => false;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        HideAll();
    }

    protected override void OnDisable()
    {
        // Requests go as well as the speech, so nothing stale is spoken when the screen comes
        // back.
        Reset();
        base.OnDisable();
    }

    /// <summary>What was being said, and all that waited.</summary>
    public void Reset()
    {
        asked.Clear();
        waiting.Clear();
        urgent = null;
        // Hiding the general operator also ends its coroutines, through its OnDisable.
        HideAll();
    }

    public void Show(string groupId) => Request(DataManager.Need<OperatorData>().GetOperatorExcelGroup(groupId));

    public void Show(OperatorCondition condition)
    {
        if (condition != OperatorCondition.None)
            Request([.. DataManager.Need<OperatorData>().GetOperatorExcelsFromCondition(condition)]);
    }

    /// <summary>Opens only where somebody has something to say.</summary>
    public static void Say(OperatorCondition condition)
    {
        // Looks into the table first, so that the screen isn't opened for nothing. Show looks the
        // lines up again once the screen is there.
        if (condition != OperatorCondition.None && DataManager.Need<OperatorData>().GetOperatorExcelsFromCondition(condition).Any())
            UIManager.Instance.GetOrOpenAsync<UIOperator>(screen => screen.Show(condition));
    }

    public void Show(SkillCard skillCard) => skillOperator.ShowBulletTimeOperator(skillCard);

    public void HideAll()
    {
        HideGeneralOperator();
        HideSkillOperator();
    }

    public void HideGeneralOperator() => generalOperator.SceneObject.SetActive(false);

    public void HideSkillOperator() => skillOperator.SceneObject.SetActive(false);

    private void Request(List<OperatorExcel>? lines)
    {
        if (lines is not { Count: > 0 })
            return;
        // The first line decides for its whole group, both whether it waits and how urgent it is.
        if (lines[0].OperatorWaitQueue)
        {
            // A copy, because GeneralOperator removes lines from its list while it speaks and
            // would otherwise empty a list that may belong to the data.
            asked.Add([.. lines]);
        }
        else if (urgent is null || lines[0].OperatorOutputPriority < urgent[0].OperatorOutputPriority)
        {
            // The lower number wins and a tie keeps the earlier group: after 5 comes 3 and
            // replaces it, then another 3 is dropped. The loser isn't queued. What is being spoken
            // stops at once, whatever its own priority, while the waiting groups remain for later.
            urgent = [.. lines];
            HideGeneralOperator();
        }
    }

    /// <summary>Those of one moment stand by priority; those before them keep their place.</summary>
    private void Queue()
    {
        // Groups asked for in one picture with priority and id 2/7, 1/9 and 1/4 are queued as 1/4,
        // 1/9, 2/7.
        foreach (var lines in asked.OrderBy(static lines => lines[0].OperatorOutputPriority).ThenBy(static lines => lines[0].UniqueId))
            waiting.Enqueue(lines);
        asked.Clear();
    }

    protected override void Update()
    {
        // Done before the choice below, so that a group asked for since the last picture can begin
        // in this one.
        if (asked.Count > 0)
            Queue();
        // An urgent group doesn't wait for the speaker to become free; a queued one does.
        if (urgent is List<OperatorExcel> now)
        {
            urgent = null;
            generalOperator.ShowOperator(now);
        }
        else if (waiting.Count > 0 && !generalOperator.ActiveAndEnabled)
        {
            generalOperator.ShowOperator(waiting.Dequeue());
        }
    }

    public override void Sample()
    {
        generalOperator.SceneObject.SetActive(true);
        var lines = DataManager.Need<OperatorData>().GetOperatorExcelsFromCondition(OperatorCondition.AdventureCombatStart)
            .Select(static line => DataManager.Need<LocalizeData>().GetText(line.TextLocalizeKey) ?? "");
        // The longest text shows how much the label must hold; without any lines it stays empty.
        generalOperator.textLabel.Text = lines.MaxBy(static text => text.Length) ?? "";
    }
}

/// <summary>Speaks lines one after another, each for as long as its row or its voice wants.</summary>
public sealed class GeneralOperator : Behaviour
{
    private const float VictoryTop = 44, PointsWidth = 1040;

    [Bind] public OnOffTweenSwitch tweener = null!;
    [Bind] public Label textLabel = null!;
    [Bind] public Picture characterPortrait = null!;

    private Routine? operateRoutine;
    /// <summary>
    /// The edges found at the first showing. Each later place is worked out from these, so the
    /// width added beside a victory doesn't pile up.
    /// </summary>
    private Edges? usual;

    protected override void OnDisable() => StopAllRoutines();

    public void ShowOperator(List<OperatorExcel> lines)
    {
        SceneObject.SetActive(true);
        StandClear();
        // Two coroutines would otherwise write to the same label and switch.
        StopRoutine(operateRoutine);
        textLabel.Text = "";
        tweener.Sample(0, true);
        operateRoutine = StartRoutine(CoOperate(lines));
    }

    /// <summary>
    /// Usually below the buttons of a battle. Where a victory is celebrated, faces are there, and above them at most the points of a race.
    /// </summary>
    private void StandClear()
    {
        // During a victory the top becomes 44, and a usual right edge of 10 becomes 1050 while the
        // time attack display is on, or stays 10. Otherwise the usual edges are put back.
        var place = GetComponent<LayoutRect>()!;
        var edges = usual ??= place.Edges;
        if (UIManager.Instance.IsOpened<UIVictory>())
            edges = edges with
            {
                Top = VictoryTop,
                Right = edges.Right + (UIManager.Instance.Get<UIVictory>()!.TimeAttackDisplay.SceneObject.ActiveSelf ? PointsWidth : 0)
            };
        place.Edges = edges;
    }

    private IEnumerator CoOperate(List<OperatorExcel> lines)
    {
        // Voices for the whole group are loaded before the first line, so no line has to wait for
        // its sound in the middle.
        var load = new Answer<Dictionary<long, List<SoundClip>>>(done => AudioService.LoadOperatorVoiceClips(lines, done));
        yield return load;
        var voices = load.Value!;
        while (lines.Count > 0)
        {
            // One of each sequence is spoken.
            var members = lines.FindAll(line => line.OutputSequence == lines[0].OutputSequence);
            // Cuts from the front, so rows of one sequence must stand together. Sequences 1, 1, 2
            // give two members, and the row with 2 is left for the next round.
            lines.RemoveRange(0, members.Count);
            var line = Pick(members);
            // The row counts in milliseconds: 500 waits half a second.
            yield return new WaitSeconds(line.OutputDelay * 0.001f);
            // A line without a voice gets an empty list, which adds up to zero seconds below.
            var clips = voices.GetValueOrDefault(line.UniqueId) ?? [];
            if (clips.Count > 0)
                StartRoutine(CoVoicePlay(clips));
            textLabel.Text = LocalizeService.Replace(DataManager.Need<LocalizeData>().GetText(line.TextLocalizeKey)) ?? "";
            UIService.SetCharacterParcelTexture(characterPortrait, line.PortraitPath, false);
            // The operator may have faded out after the line before.
            tweener.Sample(0, false);
            tweener.TurnOn();
            // A row's own duration of 3000 with a fade of 0.3 seconds gives 3.3 seconds. Without
            // one the line stays as long as its clips last together, measured in real time as
            // CoVoicePlay does.
            yield return line.Duration > 0 ? new WaitSeconds(tweener.OnDuration + line.Duration * 0.001f)
                : new WaitRealSeconds(clips.Sum(static clip => clip.Length));
            tweener.TurnOff();
            // The words are taken away after the fade, or they would vanish while the box can
            // still be seen.
            yield return new WaitSeconds(tweener.OffDuration);
            textLabel.Text = "";
        }
        // Tells UIOperator that the next group may begin. It also ends a voice coroutine that is
        // still running.
        SceneObject.SetActive(false);
    }

    private static OperatorExcel Pick(List<OperatorExcel> members)
    {
        // A draw by weight: with weights 30 and 70, a draw of 29 falls below zero at the first
        // row, and 30 does so at the second. If the weights add up to zero, the lower bound of 1
        // keeps the range from being empty, no row goes below zero, and the first member is taken.
        var at = SceneRandom.Next(0, Math.Max(1, members.Sum(static row => row.RandomWeight)));
        foreach (var row in members)
            if ((at -= row.RandomWeight) < 0)
                return row;
        return members[0];
    }

    private static IEnumerator CoVoicePlay(List<SoundClip> clips)
    {
        foreach (var clip in clips)
        {
            SoundManager.Instance.PlayVoice(clip);
            // Keeps one clip from starting over the one before.
            yield return new WaitRealSeconds(clip.Length);
        }
    }
}

/// <summary>Explains a skill while it is aimed. A finger over the words makes them thin, for what lies below.</summary>
public sealed class SkillOperator : Behaviour
{
    [Bind] public Label Text = null!;
    [Bind] public Label SkillDescription = null!;
    [Bind] public Picture SkillIconTexture = null!;
    [Bind] public Sprite IconBG = null!;
    [Bind] public Widget SkillDescBG = null!;
    [Bind] public Panel HoverTarget = null!;
    [Bind(Optional = true)] public Label? NameText;
    [Bind(Optional = true)] public SceneObject? BG;

    private bool isOver;

    public void ShowBulletTimeOperator(SkillCard skillCard)
    {
        // Compared with true, so the background also shows when there is no tutorial at all.
        if (BG != null)
            BG.SetActive(TaskManager.Instance.GetTask<TutorialTask>()?.IsTutorialBattleSkillStateCheck() != true);
        SceneObject.SetActive(true);
        var row = skillCard.SkillData.Excel;
        IconBG.Color = UIService.GetSkillBGColor(row.BulletType);
        var texts = DataManager.Need<LocalizeEtcData>();
        if (NameText != null)
            NameText.Text = texts.GetSkillName(row.LocalizeSkillId);
        Text.Text = texts.GetSkillInvokeLocalize(row.LocalizeSkillId);
        SkillDescription.Text = texts.GetSkillDescription(row.LocalizeSkillId);
        UIService.SetSkillIconParcelTexture(SkillIconTexture, row.IconName);
        // Opacity and isOver must be set together, because Update touches the opacity just when
        // isOver changes. A finger that is already over the words makes them thin again at the
        // next Update.
        SetOperateAlpha(1);
        isOver = false;
    }

    public void SetOperateAlpha(float alpha) => HoverTarget.Alpha = alpha;

    /// <summary>Both in pixels of the window.</summary>
    public bool ContainsPoint(float x, float y)
    {
        var camera = UIManager.Instance.DummyCamera;
        var box = SkillDescBG.LocalBox;
        var (min, max) = (camera.WorldToScreen(SkillDescBG.Transform.ToWorld(new Vector3(box.Left, box.Bottom, 0))),
            camera.WorldToScreen(SkillDescBG.Transform.ToWorld(new Vector3(box.Right, box.Top, 0))));
        // The corners are put in order first, as either axis may run the other way on the screen.
        // For corners (200, 500) and (600, 300) the point (400, 400) lies inside; a point on the
        // edge counts as outside.
        return x > Math.Min(min.X, max.X) && x < Math.Max(min.X, max.X) && y > Math.Min(min.Y, max.Y) && y < Math.Max(min.Y, max.Y);
    }

    protected override void Update()
    {
        var finger = InputWrapper.GetInputPosition();
        // Equal means that nothing has changed since the last picture.
        if (ContainsPoint(finger.X, finger.Y) == isOver)
            return;
        isOver = !isOver;
        SetOperateAlpha(isOver ? 0.5f : 1);
    }
}

/// <summary>Names the skills that supporters use by themselves. A new one pushes the others along their way.</summary>
public sealed class SupporterPublicSkillDialogPlayer : Behaviour
{
    [Bind] public PublicSkillDialog[] publicSkillDialogs = [];

    /// <summary>
    /// Advanced before use, so three dialogs are shown in the order 1, 2, 0.
    /// </summary>
    private int publicSkillDialogIndex;

    public void ShowPublicSkillDialog(long characterId, uint skillNameKey)
    {
        // Pushes the visible ones before the next is chosen, so the new one isn't pushed along
        // with them.
        foreach (var dialog in publicSkillDialogs)
            if (dialog.SceneObject.ActiveSelf)
                dialog.Move();
        // Needs at least one dialog, since the remainder is taken by their number.
        publicSkillDialogIndex = (publicSkillDialogIndex + 1) % publicSkillDialogs.Length;
        var next = publicSkillDialogs[publicSkillDialogIndex];
        // Off and on again even if it is still showing: switching off puts it back in its first
        // place and stops its old timer, and switching on starts a new one. The data changes while
        // it is hidden.
        next.SceneObject.SetActive(false);
        next.SetData(characterId, skillNameKey);
        next.SceneObject.SetActive(true);
    }
}

public sealed class PublicSkillDialog : Behaviour
{
    [Bind] public Picture portrait = null!;
    [Bind] public Label label = null!;

    private readonly List<TweenPosition> tweenPositions = [];
    /// <summary>
    /// How many pushes it has had since it appeared, and so which tween comes next.
    /// </summary>
    private int positionIndex;

    protected override void OnCreate() => SceneObject.GetComponents(tweenPositions);

    public void SetData(long characterId, uint skillNameKey)
    {
        UIService.SetCharacterParcelTexture(portrait, DataManager.Need<CharacterData>().GetCharacterData(characterId).TextureDir, true);
        label.Text = DataManager.Need<LocalizeEtcData>().GetSkillName(skillNameKey);
    }

    public void Move()
    {
        // With two tweens the first two pushes play them, and the third hides the dialog because
        // it has nowhere left to go.
        if (positionIndex >= tweenPositions.Count)
        {
            SceneObject.SetActive(false);
            return;
        }
        // An earlier push may still be running and would pull at the same position.
        tweenPositions.ForEach(static tween => tween.Stop());
        tweenPositions[positionIndex++].PlayForward();
    }

    protected override void OnEnable() => StartRoutine(CoHide());

    private IEnumerator CoHide()
    {
        // Lasts as long as its clip, or two seconds if there is no clip.
        yield return new WaitSeconds(GetComponent<ClipPlayer>()?.Clip?.Length ?? 2);
        SceneObject.SetActive(false);
    }

    protected override void OnDisable()
    {
        StopAllRoutines();
        positionIndex = 0;
        if (tweenPositions.Count == 0)
            return;
        tweenPositions.ForEach(static tween => tween.Stop());
        // The start of the first tween is the dialog's resting place, whichever tween moved it
        // last.
        tweenPositions[0].ResetToBeginning();
        tweenPositions[0].Sample(0);
    }
}
