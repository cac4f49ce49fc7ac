namespace Zorv.Presentation;

/// <summary>
/// From the touch of a card until its skill is handed to the battle, or stays in the hand. Meanwhile time is slow. Nothing guides the finger yet: the
/// skill is used when it lifts, and the battle chooses whom it meets.
/// </summary>
public sealed class SkillBulletTimeProcess
{
    private readonly BattleSceneHandler scene;
    private readonly SkillCard skillCard;

    public SkillBulletTimeProcess(BattleSceneHandler scene, SkillCard skillCard)
    {
        (this.scene, this.skillCard) = (scene, skillCard);
        scene.LogicComponent.Enter(static input => input.SetAiming(true));
    }

    public void UpdateProcess()
    {
        if (InputWrapper.GetTouchCount() == 0)
            EndBulletTime(true);
    }

    public void EndBulletTime(bool useSkill)
    {
        if (useSkill)
            scene.LogicComponent.Enter(input => input.UseCard(skillCard, default, default, default, null, autoTargeting: true, isAutoUse: false, isIgnoreCoolTime: false));
        else
            scene.UIBattle?.CancelBulletTime(skillCard);
        scene.LogicComponent.Enter(static input => input.SetAiming(false));
        scene.EndBulletTime();
    }
}
