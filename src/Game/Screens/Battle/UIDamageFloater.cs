using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Numbers and marks that pop up where somebody is hit, healed or missed.</summary>
public sealed class UIDamageFloater : UIBase
{
    [Bind] public DamageFloater DamageFont = null!;
    [Bind] public DamageAttributeFloater damageAttributeFloater = null!;

    private readonly Dictionary<SceneObject, DamageAttributeFloater> damageAttributeShowTable = [];
    private readonly LentWidgets<DamageFloater> numbers = new(30);
    private readonly LentWidgets<DamageAttributeFloater> attributes = new(12);

    public override bool HasBGM => false;

    public override bool IsFloating => true;

    protected override void OnCreate()
    {
        base.OnCreate();
        IsAndroidBackButton = false;
        numbers.Begin(DamageFont, SceneObject);
        attributes.Begin(damageAttributeFloater, SceneObject);
    }

    public override void OnClosed()
    {
        attributes.ForEach(attributes.Return);
        damageAttributeShowTable.Clear();
        base.OnClosed();
    }

    public void OnDamage(CharacterVisual visual, AttackEventArgs info) => Show(visual, info.HitResultType, info.Damage);

    /// <summary>A fighter that lacks nothing gains nothing, many times a second.</summary>
    public void OnHeal(CharacterVisual visual, LifeGainEventArgs info)
    {
        if (info.Amount != 0)
            Show(visual, FontType.Heal, info.Amount);
    }

    public void OnImmune(CharacterVisual visual, LogicEffectImmuneEventArgs snapshot) => Show(visual, snapshot.OverrideFontType, 0);

    public void OnStatusRegisted(EntityVisual visual, FontType fontType, long damage) => Show(visual, fontType, damage);

    public void OnBlocked(GroundObstacleVisual visual) => Show(visual, FontType.Block, 0);

    private void Show(EntityVisual visual, FontType fontType, long amount)
    {
        // Nothing of a battle that isn't watched.
        if (!SceneObject.ActiveInHierarchy || fontType is FontType.None or FontType.Skill)
            return;
        var floater = numbers.Take(DamageFont, SceneObject);
        floater.SceneObject.SetActive(true);
        floater.PlayDamageFloater(visual, fontType, amount, numbers.Return, numbers.Lent);
    }

    public void ShowDamageAttributeFloater(bool isShow, EntityVisual visual, DamageAttribute attribute)
    {
        if (damageAttributeShowTable.TryGetValue(visual.SceneObject, out var shown) == isShow)
            return;
        if (!isShow)
        {
            attributes.Return(shown!);
            damageAttributeShowTable.Remove(visual.SceneObject);
            return;
        }
        shown = damageAttributeShowTable[visual.SceneObject] = attributes.Take(damageAttributeFloater, SceneObject);
        shown.SceneObject.SetActive(true);
        shown.Show(visual, attribute);
    }

    public override void Sample()
    {
        var types = new[] { FontType.Damage, FontType.DamageWeak, FontType.CriticalWeak, FontType.Critical, FontType.DamageResist,
            FontType.Effective, FontType.CriticalEffective, FontType.Heal, FontType.Miss, FontType.Block, FontType.Immune };
        for (var i = 0; i < types.Length; i++)
        {
            var floater = numbers.Take(DamageFont, SceneObject);
            floater.SceneObject.SetActive(true);
            floater.Transform.LocalPosition = new Vector3(-1000 + i % 4 * 640, 380 - i / 4 * 340, 0);
            floater.Style(types[i], 1284 + i * 917);
        }
    }
}

/// <summary>
/// One number on its short way. It stays away from the others, and takes the place of older ones where there is no room left.
/// </summary>
public sealed class DamageFloater : Behaviour
{
    /// <summary>Places that are tried, each a little farther out.</summary>
    private const int Tries = 80;

    /// <summary>Between two, whose outlines and first leap take room too.</summary>
    private static readonly Vector2 Gap = new(24, 0);

    /// <summary>Rises while it is seen.</summary>
    [Bind] public SceneObject number = null!;
    [Bind] public Label normalLabel = null!;
    [Bind] public Label resistLabel = null!;
    [Bind] public Label weakLabel = null!;
    [Bind] public Label effectiveLabel = null!;
    [Bind] public Label healLabel = null!;
    [Bind] public ClipPlayer animator = null!;
    [Bind] public SceneObject weakIcon = null!;
    [Bind] public SceneObject resistIcon = null!;
    [Bind] public SceneObject criticalWeakIcon = null!;
    [Bind] public SceneObject criticalNormalIcon = null!;
    [Bind] public SceneObject criticalResistIcon = null!;
    [Bind] public SceneObject criticalEffectiveIcon = null!;
    [Bind] public SceneObject missIcon = null!;
    [Bind] public SceneObject blockIcon = null!;
    [Bind] public SceneObject immuneIcon = null!;

    private Routine? playing;
    private Action<DamageFloater>? endAction;

    /// <summary>What is covered around its place, in units of the screen.</summary>
    private Vector2 center, size;

    private Box2 Box
    {
        get
        {
            var (place, risen) = (Transform.LocalPosition, number.Transform.LocalPosition.Y);
            return Box2.Around(center + new Vector2(place.X, place.Y + risen), size);
        }
    }

    public void PlayDamageFloater(EntityVisual visual, FontType fontType, long amount, Action<DamageFloater> endAction,
        List<DamageFloater> others)
    {
        this.endAction = endAction;
        number.Transform.LocalPosition = Vector3.Zero;
        Style(fontType, amount);
        Place(visual, others);
        var isOfPlayer = visual is CharacterVisual { Character: Character fighter } ? fighter.GroupTag == GroupTag.Group01
            : visual is GroundObstacleVisual { GroundObstacle: GroundObstacle cover } && cover.IsOccupiedByPlayer(GroupTag.Group01);
        var clip = fontType == FontType.Heal ? "UIAni_Damage_Heal" : isOfPlayer ? "UIAni_Damage_Normal" : "UIAni_Damage_Normal_Enemy";
        playing = UIManager.Instance.StartRoutine(Play(clip));
    }

    private IEnumerator Play(string clip)
    {
        animator.Play(clip);
        yield return new WaitSeconds(animator[clip]?.Length ?? 0);
        playing = null;
        if (this != null)
            End();
    }

    private void End()
    {
        UIManager.Instance.StopRoutine(playing);
        playing = null;
        endAction?.Invoke(this);
    }

    private void Place(EntityVisual visual, List<DamageFloater> others)
    {
        var type = visual is CharacterVisual ? visual.BattleEntity!.TacticEntityType : TacticEntityType.Obstacle;
        var row = DataManager.Need<CharacterData>().GetFloaterCommon(type);
        Transform.Position = UIService.WorldToUIPoint(visual.Floater!.Position, UIManager.Instance.CurrentCamera);
        var middle = Transform.LocalPosition + new Vector3(row.FloaterOffsetPosX, row.FloaterOffsetPosY, 0);
        var (best, leastCovered) = (middle, float.MaxValue);
        for (var i = 1; i <= Tries && leastCovered > 0; i++)
        {
            var (x, y) = (row.FloaterRandomPosRangeX * i / Tries, row.FloaterRandomPosRangeY * i / Tries);
            Transform.LocalPosition = middle + new Vector3(SceneRandom.Next(-x, x), SceneRandom.Next(-y, y), 0);
            var covered = 0f;
            foreach (var other in others)
                covered += other == this ? 0 : Covered(Box, other.Box);
            if (covered < leastCovered)
            {
                best = Transform.LocalPosition;
                leastCovered = covered;
            }
        }
        Transform.LocalPosition = best;
        for (var i = others.Count - 1; i >= 0 && leastCovered > 0; i--)
            if (others[i] != this && Covered(Box, others[i].Box) > 0)
                others[i].End();
    }

    private static float Covered(Box2 one, Box2 other) =>
        Math.Max(0, Math.Min(one.Right, other.Right) - Math.Max(one.Left, other.Left)) * Math.Max(0,
            Math.Min(one.Top, other.Top) - Math.Max(one.Bottom, other.Bottom));

    internal void Style(FontType type, long amount)
    {
        var shown = type switch
        {
            FontType.Damage or FontType.Critical => normalLabel,
            FontType.Heal => healLabel,
            FontType.DamageResist or FontType.CriticalResist => resistLabel,
            FontType.DamageWeak or FontType.CriticalWeak => weakLabel,
            FontType.Effective or FontType.CriticalEffective => effectiveLabel,
            _ => null,
        };
        foreach (var label in new[] { normalLabel, resistLabel, weakLabel, effectiveLabel, healLabel })
            label.SceneObject.SetActive(label == shown);
        if (shown != null)
            shown.Text = $"{Math.Abs(amount)}";
        weakIcon.SetActive(type is FontType.DamageWeak or FontType.CriticalWeak);
        resistIcon.SetActive(type is FontType.DamageResist or FontType.CriticalResist);
        criticalNormalIcon.SetActive(type == FontType.Critical);
        criticalWeakIcon.SetActive(type == FontType.CriticalWeak);
        criticalResistIcon.SetActive(type == FontType.CriticalResist);
        criticalEffectiveIcon.SetActive(type == FontType.CriticalEffective);
        missIcon.SetActive(type == FontType.Miss);
        blockIcon.SetActive(type == FontType.Block);
        immuneIcon.SetActive(type == FontType.Immune);
        var word = type switch { FontType.Miss => missIcon, FontType.Block => blockIcon, _ => immuneIcon };
        center = Vector2.Zero;
        size = (shown != null ? shown : word.GetComponent<Label>()!).PrintedSize + Gap;
        // A word above the number needs room as well.
        var above = weakIcon.ActiveSelf ? weakIcon : resistIcon;
        if (!above.ActiveSelf || above.GetComponent<Label>() is not Label caption)
            return;
        var (top, bottom) = (caption.Transform.LocalPosition.Y + caption.PrintedSize.Y / 2, -size.Y / 2);
        size = new Vector2(Math.Max(size.X, caption.PrintedSize.X), top - bottom);
        center.Y = (top + bottom) / 2;
    }
}

/// <summary>While somebody is aimed at: how well the skill fares against her.</summary>
public sealed class DamageAttributeFloater : Behaviour
{
    [Bind] public SceneObject normalLabel = null!;
    [Bind] public SceneObject resistLabel = null!;
    [Bind] public SceneObject weakLabel = null!;
    [Bind] public SceneObject effectiveLabel = null!;

    private Transform? targetTransform;
    private float offsetY;

    protected override LateStage LateStage => LateStage.Followers;

    public void Show(EntityVisual visual, DamageAttribute damageAttribute)
    {
        targetTransform = visual.Transform;
        offsetY = visual switch
        {
            CharacterVisual { Character: Character fighter } =>
                DataManager.Need<CharacterData>().GetCharacterData(fighter.CharacterId).HighlightFloaterHeight,
            GroundObstacleVisual { GroundObstacle.StatExcel: ObstacleStatExcel row } => row.HighlightFloaterHeight,
            _ => 0,
        };
        LateUpdate();
        normalLabel.SetActive(damageAttribute == DamageAttribute.Normal);
        resistLabel.SetActive(damageAttribute == DamageAttribute.Resist);
        weakLabel.SetActive(damageAttribute == DamageAttribute.Weak);
        effectiveLabel.SetActive(damageAttribute == DamageAttribute.Effective);
    }

    protected override void LateUpdate()
    {
        if (targetTransform != null)
            Transform.Position = UIService.WorldToUIPoint(targetTransform.Position + new Vector3(0, offsetY, 0),
                UIManager.Instance.CurrentCamera);
    }
}
