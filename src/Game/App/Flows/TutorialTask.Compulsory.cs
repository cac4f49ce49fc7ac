using System.Collections;

namespace Zorv.App;

/// <summary>
/// What every new player goes through, in the table's order: two prologues, each a story with a battle in its middle, the first recruitment
/// and the way to the first stage. Where it was broken off, the next login goes on.
/// </summary>
public sealed partial class TutorialTask
{
    private const float BeforeFilm = 1;

    private GraphicsConfigModerator? graphicsConfigModerator;

    private static long PrologueScenarioID_01 => ConstData.CommonData.PrologueScenarioID01;

    private static long PrologueScenarioID_02 => ConstData.CommonData.PrologueScenarioID02;

    private static ScenarioModeTask Prologue => TaskManager.Instance.GetOrAddTask<ScenarioModeTask>();

    /// <summary>All has been shown, but no student was recruited.</summary>
    private bool IsRecruitmentLeft =>
        TutorialStartID == Recruitment && tutorialParentStepIndex >= LastParent && tutorialParent is Transform host && host != null
        && !host.SceneObject.ActiveSelf;

    private IEnumerable<TutorialExcel> Due => tutorialList.Where(static row => row.CompulsoryTutorial && !Completed.Contains(row.ID));

    public bool CheckCompulsoryTutorial() => Due.Any();

    /// <summary>A prologue is still due.</summary>
    public bool CheckCompulsoryTutorial1Or2() => Due.Any(static row => row.ID is 1 or 2);

    public void StartCompulsoryTutorial()
    {
        if (CheckCompulsoryTutorial())
            CompulsoryTutorialStepMove(Due.First().ID);
    }

    private void CompulsoryTutorialStepMove(long id)
    {
        switch (id)
        {
            case 1:
                Prologue.StartScenarioMode(PrologueScenarioID_01);
                break;
            case 2:
                Prologue.StartScenarioMode(PrologueScenarioID_02);
                break;
            // The player has recruited, but the server was never told that she was shown how.
            case Recruitment when ZorvAccount.Instance.CharacterInventory.All.Count() > ConstData.CommonData.TutorialCharacterDefaultCount:
                Completed.Add(Recruitment);
                SyncTutorialSetCompletionIds(_ => CompulsoryTutorialStepMove(FirstCampaignStage));
                break;
            case FirstCampaignStage:
                ToFirstStage();
                break;
            default:
                // The lobby's guide leads on from there.
                UIManager.Instance.ToLobby(null);
                break;
        }
    }

    /// <summary>The recruitment would stay open below, and come again on the way back.</summary>
    private static void ToFirstStage() => UIManager.Instance.CheckStackAndAddUIs(ContentType.CampaignMainStage, static () =>
        UIManager.Instance.OpenAsync<UIStageSelect>(opendCallback: static _ =>
        {
            UIManager.Instance.Close<UIGachaResult>();
            UIManager.Instance.Close<UIGacha>();
        }));

    /// <summary>What follows a tutorial that every player has to complete.</summary>
    public void AfterCompletionTutorialStepSetting(long completionTutorialID)
    {
        if (completionTutorialID is 1 or 2)
        {
            Prologue.TutorialFinishScenarioBattle(() => AfterPrologueTutorialStep(completionTutorialID));
            return;
        }
        TutorialStartID = 0;
        tutorialParentStepIndex = 0;
        if (completionTutorialID != Recruitment)
            return;
        ToFirstStage();
    }

    /// <summary>False when no tutorial has led to it.</summary>
    public static bool GoOnAfterRecruitment()
    {
        if (!TaskManager.IsAlive || TaskManager.Instance.GetTask<TutorialTask>() is not { IsTutorialState: true } tutorials)
            return false;
        tutorials.AfterCompletionTutorialStepSetting(tutorials.TutorialStartID);
        return true;
    }

    private void AfterPrologueTutorialStep(long completionStepID)
    {
        TutorialStartID = 0;
        tutorialParentStepIndex = 0;
        TaskManager.Instance.StartRoutine(completionStepID == 1 ? CoNextPrologue() : CoPvPlay());
    }

    /// <summary>The story that has just ended still takes its things away.</summary>
    private IEnumerator CoNextPrologue()
    {
        while (TaskManager.Instance.GetTask<ScenarioTask>() != null)
            yield return null;
        StartCompulsoryTutorial();
    }

    private static IEnumerator CoPvPlay()
    {
        yield return new WaitSeconds(BeforeFilm);
        BGMPlayer.Instance.Stop();
        UIVideoPlay.OpenPV(EnterAfterDownload);
    }

    /// <summary>What was downloaded meanwhile, or put off, has to be whole before the lobby.</summary>
    private static void EnterAfterDownload()
    {
        UIManager.Instance.Close<UIPopup_System>();
        if (UIManager.Instance.Get<UIPatchDownload>() is UIPatchDownload download && download != null
            && !download.waitForDownloadAllComplete)
            download.EndBackgroundPatch(EnterLobby);
        else
            EnterLobby();
    }

    private static void EnterLobby()
    {
        GameMain.EndPatchDownload = true;
        ResourcePatcher.Instance.Clear();
        UIManager.Instance.ToLobby(static _ => UIManager.Instance.Close<UITitleVideoPlay>());
    }

    // A machine that is too slow shows it in its first battle.

    public void CreateGraphicsConfigModerator() =>
        graphicsConfigModerator = new SceneObject("Graphics Config Moderator").AddComponent<GraphicsConfigModerator>();

    public void ModerateGraphicsConfig()
    {
        if (graphicsConfigModerator != null)
            graphicsConfigModerator.Moderate();
        graphicsConfigModerator = null;
    }
}
