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

    public void Clear() => groups.Clear();

    public void Attach(ExpirableObjectHolder effect)
    {
        foreach (var visualId in VisualsOf(effect))
        {
            var group = groups.Find(other => other.Is(visualId, effect));
            if (group is null)
                group = new BuffGroup(visualId, effect.GetType());
            else
                groups.Remove(group);
            group.Effects.Add(effect);
            group.IsFresh = true;
            groups.Insert(0, group);
        }
        Sleep(false);
    }

    public void Detach(ExpirableObjectHolder effect)
    {
        foreach (var visualId in VisualsOf(effect))
            if (groups.Find(other => other.Is(visualId, effect)) is BuffGroup group && group.Remove(effect))
                groups.Remove(group);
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
        return ids.Where(static id => !string.IsNullOrEmpty(id)
            && !string.IsNullOrWhiteSpace(DataManager.Need<SkillData>().GetLogicEffectVisualExcel(id).IconSpriteName)).Distinct()!;
    }

    protected override void LateUpdate()
    {
        if (visual == null || visual.Character is not { BattleCache: Battle battle })
            return;
        var page = battle.CurrentFrame / battle.GameTime.FramePerSecond / timeToSwitch % NumGrid;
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
        var place = Effects.FindIndex(other => ReferenceEquals(other, effect));
        if (place >= 0)
            Effects.RemoveAt(place);
        return Effects.Count == 0;
    }
}

public sealed class BuffIconContent : Behaviour
{
    [Bind] public Sprite iconSprite = null!;
    [Bind(Optional = true)] public Label? countLabel;
    [Bind(Optional = true)] public TweenAlpha? tweenAlpha;
    [Bind(Optional = true)] public TweenScale? tweenNew;

    private BuffGroup? shown;
    private int shownCount;

    internal void Show(BuffGroup? group)
    {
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
            iconSprite.SpriteName = DataManager.Need<SkillData>().GetLogicEffectVisualExcel(group.VisualId).IconSpriteName;
        if (group != shown || group.Count != shownCount)
            RefreshCount(group.Count);
        shown = group;
        if (group.IsFresh && tweenNew != null)
        {
            tweenNew.ResetToBeginning();
            tweenNew.PlayForward();
        }
        group.IsFresh = false;
        Blink(group.RemainDuration < BattleService.MilliSecondToLogicFrame(ConstData.CombatData.BuffIconBlinkTime));
    }

    private void RefreshCount(int count)
    {
        shownCount = count;
        if (countLabel == null)
            return;
        countLabel.SceneObject.SetActive(count >= 2);
        countLabel.Text = Math.Min(count, 99).ToString(CultureInfo.InvariantCulture);
    }

    private void Blink(bool isEnding)
    {
        if (tweenAlpha == null || tweenAlpha.IsPlaying == isEnding)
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
