Pod::Spec.new do |s|
  s.name             = 'ZorviInstagramStories'
  s.version          = '1.0.0'
  s.summary          = 'Shares an image or video to Instagram Stories'
  s.license          = 'Private'
  s.author           = 'Zorvi'
  s.homepage         = 'https://zorvi.example'
  s.platforms        = { :ios => '16.4' }
  s.source           = { :path => '.' }
  s.source_files     = '*.swift'
  s.static_framework = true
  s.dependency 'ExpoModulesCore'
end
