/*
 * Shows a fighter's effects as a row of icons. Attach and Detach are told of effects and keep the
 * list of BuffGroup, one for an icon id and an effect type. LateUpdate then drops emptied groups,
 * picks the page and hands a group or null to each BuffIconContent. The flags on a group carry the
 * news between the two sides: Attach raises IsFresh, Show takes it down after playing the clip,
 * and IsLosing keeps an emptied group in the list until its breaking clip is over.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>What acts on a fighter: an icon a kind of effect, the newest first, four at a time.</summary>
public sealed class BuffIcons : Behaviour
{
    private const int NumGrid = 2, NumIconsPerGrid = 4, timeToSwitch = 3;

    [Bind] public BuffIconContent[] buffIconContents = [];

    private readonly List<BuffGroup> groups = [];
    private CharacterVisual? visual;
    private bool skipSwitch;

    protected override LateStage LateStage => LateStage.Followers;

    public void Initialize(CharacterVisual characterVisual)
    {
        visual = characterVisual;
        Clear();
        Sleep(false);
        foreach (var content in buffIconContents)
            content.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Empties the list and leaves the icons as they are; the next LateUpdate that finds a battle
    /// hands them null and so hides them.
    /// </summary>
    public void Clear() => groups.Clear();

    public void Attach(ExpirableObjectHolder effect)
    {
        foreach (var visualId in VisualsOf(effect))
        {
            // A group that is found is taken out and put back at the front, so the list stays
            // ordered by the latest arrival and holds no group twice.
            var group = groups.Find(other => other.Is(visualId, effect));
            if (group is null)
                group = new BuffGroup(visualId, effect.GetType());
            else
                groups.Remove(group);
            // Read before the effect is added, otherwise it would be true for a new group as well.
            // A group whose last effect was just dispelled counts zero here and so plays the clip
            // for a new icon.
            group.IsRefreshed = group.Effects.Count > 0;
            group.Effects.Add(effect);
            group.IsFresh = true;
            group.IsLosing = false;
            groups.Insert(0, group);
        }
        Sleep(false);
    }

    /// <summary>What was taken from the fighter breaks before her eyes; what has run out is gone at once.</summary>
    public void Detach(ExpirableObjectHolder effect)
    {
        foreach (var visualId in VisualsOf(effect))
        {
            if (groups.Find(other => other.Is(visualId, effect)) is not BuffGroup group)
                continue;
            // The effect leaves the group first, because Break chooses its clip by what remains. A
            // dispelled last effect leaves an empty group behind for the clip; without an icon
            // that shows it, the group goes at once.
            var isLast = group.Remove(effect);
            if (effect.IsDispelled && Array.Find(buffIconContents, icon => icon.IsShowing(group)) is BuffIconContent shown)
                shown.Break(group);
            else if (isLast)
                groups.Remove(group);
        }
    }

    private static IEnumerable<string> VisualsOf(ExpirableObjectHolder effect)
    {
        string?[] ids = effect switch
        {
            ExpirableObjectHolder<StatChangeEffect> stat => [stat.Value.CommonVisualId],
            ExpirableObjectHolder<StatusResult> status => [status.Value.VisualId],
            ExpirableObjectHolder<DotAbility> dot => [.. dot.Value.LogicEffectValues?.Select(static value => value.CommonVisualId) ?? []],
            _ => [],
        };
        // Ids without an icon name in the table never form a group. Distinct matters for a
        // DotAbility, whose values may repeat an id: the effect would otherwise enter the same
        // group twice and count as two.
        return ids.Where(static id => !string.IsNullOrEmpty(id)
            && !string.IsNullOrWhiteSpace(DataManager.Need<SkillData>().GetLogicEffectVisualExcel(id).IconSpriteName)).Distinct()!;
    }

    protected override void LateUpdate()
    {
        if (visual == null || visual.Character is not { BattleCache: Battle battle })
            return;
        // Runs backwards so that RemoveAt does not shift groups still to be checked. An empty
        // group stays while IsLosing is set.
        for (var i = groups.Count - 1; i >= 0; i--)
            if (groups[i] is { Effects.Count: 0, IsLosing: false })
                groups.RemoveAt(i);
        // Whole-number division turns battle time into a page that changes after three seconds. At
        // 30 frames a second, frame 100 gives 3 seconds, then 1, so page 1; frame 190 gives 6,
        // then 2, so page 0.
        var page = battle.CurrentFrame / battle.GameTime.FramePerSecond / timeToSwitch % NumGrid;
        // The first page is held while the groups fit on it or a fresh one is among its four. If
        // that happens during the second page's turn, skipSwitch holds it until the clock comes
        // back to page 0, so the row does not jump in mid-turn. The count is tested first because
        // FindIndex throws when fewer than four groups exist.
        if (groups.Count <= NumIconsPerGrid || skipSwitch || groups.FindIndex(0, NumIconsPerGrid, static group => group.IsFresh) >= 0)
        {
            skipSwitch = page != 0;
            page = 0;
        }
        for (var i = 0; i < buffIconContents.Length; i++)
        {
            var at = page * NumIconsPerGrid + i;
            buffIconContents[i].Show(i < NumIconsPerGrid && at < groups.Count ? groups[at] : null);
        }
        // Comes after the loop, so the icons have already been given null when the last group is
        // gone. Attach wakes the row again.
        Sleep(groups.Count == 0);
    }
}

/// <summary>Effects that share an icon.</summary>
public sealed class BuffGroup(string visualId, Type kind)
{
    public string VisualId => visualId;

    public List<ExpirableObjectHolder> Effects { get; } = [];

    /// <summary>Not yet seen since something came to it.</summary>
    public bool IsFresh { get; set; }

    /// <summary>What came last came to others.</summary>
    public bool IsRefreshed { get; set; }

    /// <summary>Its icon still shows that something was dispelled.</summary>
    public bool IsLosing { get; set; }

    /// <summary>
    /// Effects that have expired but were not yet detached are left out, so this can be lower than
    /// Effects.Count.
    /// </summary>
    public int Count
    {
        get
        {
            var count = 0;
            foreach (var effect in Effects)
                count += effect.IsExpired ? 0 : 1;
            return count;
        }
    }

    /// <summary>
    /// The longest one decides, so an icon does not blink while another of its effects still has
    /// time. Zero for an empty group.
    /// </summary>
    public int RemainDuration
    {
        get
        {
            var longest = 0;
            foreach (var effect in Effects)
                longest = Math.Max(longest, effect.RemainDuration);
            return longest;
        }
    }

    public bool Is(string otherId, ExpirableObjectHolder effect) => otherId == visualId && effect.GetType() == kind;

    /// <summary>Another that began at the same time and does the same stays. True when none is left.</summary>
    public bool Remove(ExpirableObjectHolder effect)
    {
        // Looks for the very same object, since List.Remove would go by Equals and might take an
        // equal one.
        var place = Effects.FindIndex(other => ReferenceEquals(other, effect));
        if (place >= 0)
            Effects.RemoveAt(place);
        return Effects.Count == 0;
    }
}

public sealed class BuffIconContent : Behaviour
{
    private const string New = "UIAni_Buff_New", Refreshed = "UIAni_Buff_Refresh", Removed = "UIAni_Buff_Remove",
        RemovedWithRemained = "UIAni_Buff_RemoveOne";

    [Bind] public Sprite iconSprite = null!;
    [Bind] public Label countLabel = null!;
    [Bind] public TweenAlpha tweenAlpha = null!;

    /// <summary>What an icon breaks into, in the colour of its effect.</summary>
    [Bind] public Sprite[] iconPieceRemove = [];

    public ClipPlayer anim = null!;

    private BuffGroup? shown;
    private int shownCount;

    /// <summary>
    /// An icon remembers its group even while its object is hidden, so the object must be active
    /// too before a clip is started on it.
    /// </summary>
    internal bool IsShowing(BuffGroup group) => shown == group && SceneObject.ActiveInHierarchy;

    internal void Show(BuffGroup? group)
    {
        // A group that loses its icon can no longer finish its clip here. Without this its
        // IsLosing might stay set, and an emptied group would never leave the list.
        if (shown != null && shown != group)
            shown.IsLosing = false;
        if (group is null)
        {
            if (SceneObject.ActiveSelf)
                SceneObject.SetActive(false);
            shown = null;
            return;
        }
        if (!SceneObject.ActiveSelf)
            SceneObject.SetActive(true);
        if (group != shown)
            iconSprite.SpriteName = RowOf(group).IconSpriteName;
        // A group that merely moved to this icon gets the end pose of the refresh clip, with no
        // movement. Once a breaking clip has stopped, IsLosing falls, which lets the number below
        // change in this same call: of three effects, one dispelled, the label stays at 3 during
        // the clip and then shows 2.
        if (group.IsFresh || group != shown)
            Play(group is { IsFresh: true, IsRefreshed: false } ? New : Refreshed, isAtEnd: !group.IsFresh);
        else if (group.IsLosing && !anim.IsPlaying())
            group.IsLosing = false;
        // The number stays until the piece that was taken has fallen.
        if (group != shown || !group.IsLosing && group.Count != shownCount)
            RefreshCount(group.Count);
        shown = group;
        group.IsFresh = false;
        // An empty group has a remaining time of 0 and would blink while it breaks, hence the
        // check of its count.
        Blink(group.Effects.Count > 0 && group.RemainDuration < BattleService.MilliSecondToLogicFrame(ConstData.CombatData.BuffIconBlinkTime));
    }

    /// <summary>An effect was dispelled. The icon goes with the last one.</summary>
    internal void Break(BuffGroup group)
    {
        var row = RowOf(group);
        var color = row.IconDispelColorLength < 3 ? new Color(1, 1, 1)
            : new Color(row.IconDispelColor(0), row.IconDispelColor(1), row.IconDispelColor(2));
        foreach (var piece in iconPieceRemove)
            piece.Color = color;
        // Set before the next LateUpdate, which would otherwise remove a group left without
        // effects before its clip could be seen.
        group.IsLosing = true;
        Play(group.Effects.Count > 0 ? RemovedWithRemained : Removed, isAtEnd: false);
    }

    private static LogicEffectCommonVisualExcel RowOf(BuffGroup group) => DataManager.Need<SkillData>().GetLogicEffectVisualExcel(group.VisualId);

    private void Play(string clip, bool isAtEnd)
    {
        if (isAtEnd)
        {
            anim.Stop();
            Utility.SampleAnimation(anim, clip, 1);
        }
        else
        {
            Utility.PlayAnimation(anim, clip, false);
        }
    }

    private void RefreshCount(int count)
    {
        // Keeps the true count, while the label stops at 99 and is hidden below 2, so Show
        // compares with what the group really held.
        shownCount = count;
        countLabel.SceneObject.SetActive(count >= 2);
        countLabel.Text = Math.Min(count, 99).ToString(CultureInfo.InvariantCulture);
    }

    private void Blink(bool isEnding)
    {
        // Called with each Show, so it acts only on a change; otherwise the tween would start anew
        // each time.
        if (tweenAlpha.IsPlaying == isEnding)
            return;
        if (isEnding)
        {
            tweenAlpha.PlayForward();
            return;
        }
        tweenAlpha.Stop();
        tweenAlpha.ResetToBeginning();
        tweenAlpha.Sample(0);
    }
}
