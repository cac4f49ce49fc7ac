/*
 * Shows pop-up numbers and attribute marks over fighters and obstacles, both drawn from pools of
 * lent widgets. The public On methods turn battle events into a font type and an amount, and Show
 * lends one floater for each. Attribute marks work differently: they stay up until told to hide,
 * so a table keyed by the target's scene object remembers which mark belongs to whom.
 * DamageAttributeFloater is such a mark, which follows its target on the screen.
 */
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Numbers and marks that pop up where somebody is hit, healed or missed.</summary>
public sealed class UIDamageFloater : UIBase
{
    [Bind] public DamageFloater DamageFont = null!;
    [Bind] public DamageAttributeFloater damageAttributeFloater = null!;

    /// <summary>
    /// Holds one entry for each target whose mark is up. An entry and its lent widget must come and
    /// go together.
    /// </summary>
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
        // Marks still up go back to the pool, and the table is emptied with them. A leftover entry
        // would make the next request to show that target's mark look already done.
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
        // This class never calls numbers.Return itself but hands it to the floater as a callback.
        floater.PlayDamageFloater(visual, fontType, amount, numbers.Return, numbers.Lent);
    }

    public void ShowDamageAttributeFloater(bool isShow, EntityVisual visual, DamageAttribute attribute)
    {
        // Leaves when the wish already holds: shown and wanted, or absent and unwanted. Past this
        // line a hide has an entry for certain, which is why shown! is sound below. A second show
        // for the same target keeps the first attribute; to change it, hide the mark first.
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
            // Lays the samples out four to a row. For i = 5 the column is 1 and the row is 1,
            // which gives x = -360 and y = 40.
            floater.Transform.LocalPosition = new Vector3(-1000 + i % 4 * 640, 380 - i / 4 * 340, 0);
            floater.Style(types[i], 1284 + i * 917);
        }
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
        // The height above the target's origin comes from the character's data or the obstacle's
        // own stat row. Anything else gets 0, so the mark sits at the origin.
        offsetY = visual switch
        {
            CharacterVisual { Character: Character fighter } =>
                DataManager.Need<CharacterData>().GetCharacterData(fighter.CharacterId).HighlightFloaterHeight,
            GroundObstacleVisual { GroundObstacle.StatExcel: ObstacleStatExcel row } => row.HighlightFloaterHeight,
            _ => 0,
        };
        // Places the mark at once, because a reused widget still stands where its last target was.
        // It needs the target and the offset set above.
        LateUpdate();
        normalLabel.SetActive(damageAttribute == DamageAttribute.Normal);
        resistLabel.SetActive(damageAttribute == DamageAttribute.Resist);
        weakLabel.SetActive(damageAttribute == DamageAttribute.Weak);
        effectiveLabel.SetActive(damageAttribute == DamageAttribute.Effective);
    }

    protected override void LateUpdate()
    {
        // The offset is added in world space before the projection, so its size on the screen
        // varies with the camera. Without a target the mark keeps its last place.
        if (targetTransform != null)
            Transform.Position = UIService.WorldToUIPoint(targetTransform.Position + new Vector3(0, offsetY, 0),
                UIManager.Instance.CurrentCamera);
    }
}
