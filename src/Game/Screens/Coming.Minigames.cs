namespace Zorv.Screens;

// What others ask of screens that come later. The class that arrives takes the place of its lines here; the compiler then compares the two.

public abstract class UIMinigameRhythmLobbyBase : UIBase
{
    public abstract void Initialize(EventContentSeasonInfo info, bool fromWork);
}
