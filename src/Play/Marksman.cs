using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;

namespace Zorv.Play;

/// <summary>
/// `./play --headless --battle STAGE --aim Ringer`: plays like a player that knows what a fight asks for. What can reach one of that kind
/// goes to her first, one card after the other, so that none is wasted on those that fall anyway. Until then, and as long as one can be aimed at,
/// nothing is spent that may be kept, but to heal the badly hurt; all else plays itself. A boss that nothing can daze is left for later,
/// and is dazed first as soon as something can.
/// </summary>
internal sealed class Marksman(HeadlessBattle run, string kind)
{
    private readonly string wanted = NameOf(DataManager.Need<CharacterData>().GetCharacterData(kind).Id);
    private bool hasCome;

    /// <summary>So many frames are left until one sees what the last card did.</summary>
    private int looksOn;

    private PlayerSkillCardManager Cards => run.Battle.PlayerGroup.PlayerSkillCardManager;

    /// <summary>Before each frame.</summary>
    public void Decide()
    {
        var aims = run.Battle.EnemyGroup.AliveCharacters.FindAll(enemy => NameOf(enemy.CharacterId) == wanted
            && !enemy.HasStatus(HeroStatus.ImmuneStunned) && !enemy.HasStatus(HeroStatus.Untargetable));
        hasCome |= aims.Count > 0;
        var hurt = run.Battle.PlayerGroup.AliveCharacters.MinBy(static student => student.HitPointRate);
        var ready = Cards.Hand.Select(static slot => slot.SkillCard).OfType<SkillCard>()
            .Where(static card => card.State == SkillCardState.CoolTimeComplete).OrderByDescending(Dazes).ToList();
        var heals = hurt?.HitPointRate < BasisPoint.One / 2 ? ready.Find(Heals) : null;
        var card = heals ?? ready.Find(card => aims.Exists(aim => Reaches(card, aim)));
        var playsItself = card == null && (hasCome && aims.Count == 0 || Cards.CurCost >= Cards.MaxCost);
        if (Cards.AutoUse != playsItself)
            run.Input.SetAutoUse(playsItself);
        if (looksOn-- > 0 || card == null || Cards.CurCost < card.Cost)
            return;
        looksOn = LogicGameTime.LogicFramePerSecond * 3 / 2;
        var target = heals != null ? hurt! : aims.Find(aim => Reaches(card, aim))!;
        var place = MathHelper.ConvertToVisual(target.Position2D);
        var way = MathHelper.ConvertToVisual((target.Position2D - card.OwnerEntity.Position2D).Normalized);
        run.Input.UseCard(card, place, place, way, [target], autoTargeting: false, isAutoUse: false, isIgnoreCoolTime: false);
    }

    /// <summary>Each level of a raid has fighters of its own, of the same name.</summary>
    private static string NameOf(long character) => DataManager.Need<CharacterData>().GetCharacterData(character).DevName;

    /// <summary>By the names that `SkillFile` gives to effects.</summary>
    private static bool Dazes(SkillCard card) => LogicEffectDataRepository.Instance.Has($"{card.ActionName}_Stun");

    private static bool Heals(SkillCard card) => LogicEffectDataRepository.Instance.Has($"{card.ActionName}_Heal");

    /// <summary>Helpers from afar reach everybody.</summary>
    private static bool Reaches(SkillCard card, Character aim) => card.CandidateRule.TargetSide == TargetSideId.Enemy
        && (card is not CharacterSkillCard
            || Vec2.Distance(aim.Position2D, card.OwnerEntity.Position2D) <= MathHelper.ToMeter(card.Action.Range));
}
