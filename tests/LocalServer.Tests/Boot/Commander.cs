using System.Numerics;
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>Commands a battle as a person does: touches a card, then the field.</summary>
internal sealed class Commander(World world)
{
    private static BattleSceneHandler Scene => TaskManager.Instance.GetTask<ZorvBattleTask>()!.Handler!;

    private static Battle Battle => Scene.Battle!;

    /// <summary>A card whose skill would reach somebody now.</summary>
    public static UISkillCard? Ready =>
        UIManager.Instance.Get<UIBattle>()!.SkillCards.FirstOrDefault(static shown => shown.Enable.ActiveInHierarchy
            && !shown.isTweenPlaying
        && shown.SkillCard is SkillCard card && TargetOf(card) != null);

    /// <summary>An enemy within reach and in view, or the card's owner.</summary>
    public static BattleEntity? TargetOf(SkillCard card) => (card.CandidateRule.TargetSide & TargetSideId.Enemy) == 0
        ? card.OwnerEntity
        : Battle.EnemyGroup.AliveCharacters.FirstOrDefault(enemy =>
            (enemy.Position2D - card.OwnerEntity.Position2D).Magnitude < MathHelper.ToMeter(card.Action.Range) && IsFree(PlaceOf(enemy)));

    private static bool IsFree(Vector2 place) =>
        place.X > 0 && place.Y > 0 && place.X < Screen.Width && place.Y < Screen.Height && InterfaceInput.Find(place) == null;

    public static Vector2 PlaceOf(BattleEntity entity)
    {
        var place = Camera.Main!.WorldToScreen(entity.PositionVisual + new Vector3(0, 0.2f, 0));
        return new(place.X, place.Y);
    }

    /// <summary>The finger rests on the field; answers the targets that the guide marks.</summary>
    public BattleEntity[] Drag(UISkillCard card, Vector2 place)
    {
        var corners = card.GetComponentInChildren<Widget>()!.WorldCorners;
        Input.Report(0, TouchPhase.Began, InterfaceRoot.WorldToScreen((corners[0] + corners[2]) / 2));
        world.Frames(2);
        for (var i = 0; i < 4; i++)
        {
            Input.Report(0, TouchPhase.Moved, place + new Vector2(0, i));
            world.Frames(2);
        }
        return [.. Scene.ActorComponent.Actors.Where(static actor => actor.SkillHighlighted).Select(static actor => actor.Character!)];
    }

    public void Release(Vector2 place)
    {
        Input.Report(0, TouchPhase.Ended, place);
        world.Frames(2);
    }

    public void Use(UISkillCard card)
    {
        var target = TargetOf(card.SkillCard!)!;
        card.Tap();
        world.Tap(PlaceOf(target));
    }
}
