/*
 * Supplies the sample views of the rhythm screens with a season, its first song and a played
 * result, built on a sample account.
 */
namespace Zorv.Screens;

/// <summary>A song that was played well, to look at the screens around it.</summary>
internal static class RhythmSample
{
    public static EventContentSeasonInfo Season
    {
        get
        {
            SampleAccount.Fill();
            ClientSaveDataRepository.Instance.Initialize();
            DeviceSaveDataRepository.Instance.Initialize();
            return DataManager.Need<EventContentData>().SeasonInfos.First(static season =>
                season.EventContentType == EventContentType.MiniGameRhythm);
        }
    }

    public static MiniGameRhythmBgmInfo Song => DataManager.Need<MiniGameData>().GetBgmInfoList(Season.EventContentId)[0];

    /// <summary>
    /// Song reads Season too, so the account and both repositories are set up twice here.
    /// </summary>
    public static void Win() => MinigameRhythmLogicManager.Instance.Sample(Song, Season);
}
