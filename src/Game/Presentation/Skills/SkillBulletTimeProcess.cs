using System.Numerics;

namespace Zorv.Presentation;

/// <summary>From the touch of a card until its skill is handed to the battle, or stays in the hand. Meanwhile time is slow.</summary>
public sealed class SkillBulletTimeProcess
{
    private readonly BattleSceneHandler scene;
    private readonly SkillCard skillCard;
    private readonly PlayerSkillCardManager? skillCardManager;
    private bool isPressed;

    public SkillBulletTimeProcess(BattleSceneHandler scene, SkillCard skillCard, bool isPressed)
    {
        (this.scene, this.skillCard, this.isPressed) = (scene, skillCard, isPressed);
        skillCardManager = scene.Battle!.PlayerGroup.GetSkillCardManager(0, TacticEntityType.Student) as PlayerSkillCardManager;
        scene.LogicComponent.Enter(static input => input.SetAiming(true));
    }

    public void UpdateProcess()
    {
    }

    public void EndBulletTime(bool useSkill)
    {
        if (!useSkill)
            scene.UIBattle?.CancelBulletTime(skillCard);
        scene.LogicComponent.Enter(static input => input.SetAiming(false));
        scene.EndBulletTime();
    }
}
