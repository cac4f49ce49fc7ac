using Zorv.Engine.Desktop;
using Zorv.Screens;
using Zorv.Ui;

namespace Zorv.Play;

/// <summary>The first evening of somebody who has just come into the lobby: she meets a student, wins the first stage, and sees one grow.</summary>
internal sealed class EveningRoad(Window window, string folder) : SilentWalk(window, folder, "Evening")
{
    protected override void Play()
    {
        Until("the lobby", Stands<UILobby>);
        if (Screens.IsOpened<UINotice>())
            Screens.Get<UINotice>()!.OnBack();
        Meet();
        Win();
        Grow();
    }

    private void Meet()
    {
        Press(See<UILobby>("lobby").RecruitmentButton);
        Press(See<UIGacha>("recruitment").oneGacha.button);
        Press(See<UIPopup_1stFreeGacha>("free").okButton);
        Until("the paper", Stands<UISkip>);
        Run(0.5f);
        Keep("signature");
        Press(Screens.Get<UISkip>()!.SkipButton);
        Until("a student", static () => Stands<UIRewardConfirm>() && Screens.Get<UIRewardConfirm>()!.touchButton.SceneObject.ActiveInHierarchy);
        Run(4);
        Keep("student");
        Until("the results", static () =>
        {
            if (Stands<UIRewardConfirm>())
                Screens.Get<UIRewardConfirm>()!.OnNext();
            return Stands<UIGachaResult>();
        });
        Keep("results");
        Screens.ToLobby(null);
    }

    private void Win()
    {
        Until("the lobby", Stands<UILobby>);
        Press(Screens.Get<UILobby>()!.StageSelectButton);
        Press(See<UIWork>("work").missionButton);
        var stages = See<UIStageSelect>("stages");
        Press(stages.GetComponentsInChildren<StageSelectListItem>().Select(static item => item.EnterButton).First(static button => button is { SceneObject.ActiveInHierarchy: true }));
        Press(See<UIPopup_StageInfo_New>("stage").okButton);
        Press(See<UIFormation>("formation").ActionButton);
        Until("the battle", Stands<UIBattle>);
        Run(6);
        Keep("battle");
        Press(Screens.Get<UIBattle>()!.AutoOffButton);
        var victory = See<UIVictory>("victory");
        Press(victory.showResultButton);
        Until("the results' end", () => victory.confirmButton.SceneObject.ActiveInHierarchy);
        Keep("rewards");
        Press(victory.confirmButton);
        Until("the list of stages", static () => Stands<UIStageSelect>() && !Screens.IsOpened<UILoading>());
        Screens.ToLobby(null);
    }

    private void Grow()
    {
        Until("the lobby", Stands<UILobby>);
        Press(Screens.Get<UILobby>()!.CharacterInventoryButton);
        See<UICharacterCollection>("students");
        var student = Accounts.ZorvAccount.Instance.CharacterInventory.All.OrderBy(static one => one.Level).First();
        UICharacterDetail.Open(student.UniqueId, [student.UniqueId], null);
        var page = See<UICharacterDetail>("page");
        page.hasCharacterTab.SetTab(UICharacterDetail.LEVEL_UP);
        Run(0.5f);
        Press(page.LevelUInfo.AutoSelectButton);
        Keep("reports");
        var before = student.Level;
        Press(page.LevelUInfo.UpGradeButton);
        Until("a higher level", () => Accounts.ZorvAccount.Instance.CharacterInventory.Find(student.ServerId)!.Level > before);
        Run(1.5f);
        Keep("grown");
    }
}
