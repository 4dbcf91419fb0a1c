import {deleteFileCache, getFileCacheSize} from '@platform/file_cache';
import {useEffect, useState} from 'react';
import {purgeOfflineStore} from '@/actions/session/restart';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {BuildConfig} from '@/config';
import {useText} from '@/i18n/use_text';
import {getFormattedFileSize} from '@/model/files/files';
import {Alert} from '@/navigation/alert';
import {dismissAllModals, goToScreen} from '@/navigation/helpers';
import {useDispatch} from '@/store/react';

const breakOutside = () => {
    throw new Error('Test crash outside of the screens');
};

/** Rows that raise test crashes, to see whether their reports arrive. */
const renderSentryDebugOptions = (breakScreen: () => void) => (
    <div className="group">
        <Row icon="alert-circle-outline" title="Throw Script Exception" onPress={breakScreen} />
        <Row icon="alert-outline" title="Throw Native Exception" onPress={breakOutside} />
    </div>
);

/**
 * Lets the user delete cached files and loaded data, such as posts, which are then loaded again. Settings and drafts
 * stay. In builds for developers, it also opens the performance metrics and raises test crashes.
 */
export function AdvancedSettings() {
    const text = useText();
    const dispatch = useDispatch();
    const [cacheSize, setCacheSize] = useState<number>();
    const [isBroken, breakScreen] = useState(false);
    if (isBroken) {
        throw new Error('Test crash of a screen');
    }
    useEffect(() => {
        const getDownloadCacheSize = async () => setCacheSize(await getFileCacheSize());
        getDownloadCacheSize().catch(() => undefined);
    }, []);

    const purgeDocumentsAndData = async () => {
        await deleteFileCache();
        dispatch(purgeOfflineStore());
        await dismissAllModals();
    };
    const showPerfMetrics = () => goToScreen('PerfMetrics', 'Performance Metrics');
    const clearOfflineCache = () =>
        Alert.alert(
            text('mobile.advanced_settings.delete_title'),
            text('mobile.advanced_settings.delete_message'),
            [
                {text: text('channel_modal.cancel'), style: 'cancel'},
                {text: text('mobile.advanced_settings.delete'), style: 'destructive', onPress: purgeDocumentsAndData},
            ],
            {cancelable: false},
        );
    const renderCacheFileSize = () =>
        cacheSize === undefined ? <LoadingSpinner size="small" /> : getFormattedFileSize({size: cacheSize});
    return (
        <main className="page" data-testid="advanced_settings.screen">
            <div className="group">
                <Row
                    icon="trash-can-outline"
                    tone="danger"
                    title={text('mobile.advanced_settings.delete_title')}
                    value={renderCacheFileSize()}
                    onPress={clearOfflineCache}
                    testID="advanced_settings.delete_documents_and_data.action"
                />
                {BuildConfig.ShowPerformanceMarkers && (
                    <Row
                        icon="chart-bar"
                        title="Performance Metrics"
                        trailing={<OrvicIcon name="chevron-right" />}
                        onPress={showPerfMetrics}
                        testID="advanced_settings.performance.action"
                    />
                )}
            </div>
            {BuildConfig.ShowSentryDebugOptions && renderSentryDebugOptions(() => breakScreen(true))}
        </main>
    );
}
