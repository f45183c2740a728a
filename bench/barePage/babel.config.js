module.exports = require('../../packages/app/babel.config.js')
