/** Version and build number of package.json, put in by the build. */
declare const __APP_VERSION__: string
declare const __APP_BUILD__: string
