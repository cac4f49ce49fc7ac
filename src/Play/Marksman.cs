using Zorv.Battles;
using Zorv.Core;
using Zorv.Data;

namespace Zorv.Play;

/// <summary>
/// `./play --headless --battle STAGE --aim Ringer`: plays like a player that knows what a fight asks for. What can reach one of that kind
/// goes to her first. Until then, and as long as one stands, nothing is spent that may be kept; all else plays itself. A boss that nothing
/// can daze is left for later, and is dazed first as soon as something can.
/// </summary>
internal sealed class Marksman(HeadlessBattle run, string kind)
{
    private readonly long wanted = DataManager.Need<CharacterData>().GetCharacterData(kind).Id;
    private bool hasCome;

    private PlayerSkillCardManager Cards => run.Battle.PlayerGroup.PlayerSkillCardManager;

    /// <summary>Before each frame.</summary>
    public void Decide()
    {
        var aim = run.Battle.EnemyGroup.AliveCharacters.Find(enemy =>
            enemy.CharacterId == wanted && !enemy.HasStatus(HeroStatus.ImmuneStunned));
        hasCome |= aim != null;
        var card = aim == null ? null : Cards.Hand.Select(static slot => slot.SkillCard).OfType<SkillCard>()
            .OrderByDescending(Dazes)
            .FirstOrDefault(card => card.State == SkillCardState.CoolTimeComplete && Reaches(card, aim));
        var playsItself = card == null && (hasCome && aim == null || Cards.CurCost >= Cards.MaxCost);
        if (Cards.AutoUse != playsItself)
            run.Input.SetAutoUse(playsItself);
        if (card == null || Cards.CurCost < card.Cost)
            return;
        var place = MathHelper.ConvertToVisual(aim!.Position2D);
        var way = MathHelper.ConvertToVisual((aim.Position2D - card.OwnerEntity.Position2D).Normalized);
        run.Input.UseCard(card, place, place, way, [aim], autoTargeting: false, isAutoUse: false, isIgnoreCoolTime: false);
    }

    /// <summary>By the names that `SkillFile` gives to effects.</summary>
    private static bool Dazes(SkillCard card) => LogicEffectDataRepository.Instance.Has($"{card.ActionName}_Stun");

    /// <summary>Helpers from afar reach everybody.</summary>
    private static bool Reaches(SkillCard card, Character aim) => card.CandidateRule.TargetSide == TargetSideId.Enemy
        && (card is not CharacterSkillCard
            || Vec2.Distance(aim.Position2D, card.OwnerEntity.Position2D) <= MathHelper.ToMeter(card.Action.Range));
}
