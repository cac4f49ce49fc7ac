namespace Zorv.Screens;

// What other code asks of screens that come later. The builder of one takes its lines out of here; the compiler then compares the two.

public abstract class UIConquest : UIBase
{
    public abstract long ConquestEventContentId { get; }

    public abstract StageDifficulty CurrentStageDifficulty { get; }

    public abstract bool IsMainStory { get; }

    public abstract void Initialize(EventContentSeasonInfo season);

    public abstract void RefreshConquestUI();

    public abstract void DeleteConquestObjectVisual(long objectId);

    public abstract void RefreshConquestState(Action? finished);
}

public abstract class UIPopup_Conquest_Operation : UIBase
{
    public abstract void SetEchelonData();
}

public abstract class UIPopup_Conquest_RemoveErosionUnit : UIBase;

public abstract class UIConquestProgress : UIAcademyScheduleProgress;
